#include "services/gs/popup/BasePopup.h"

#include "data/Log.h"
#include "services/gs/core/APIError.h"
#include "services/gs/popup/assets/InteractiveImage.h"

namespace game::gs {

static constexpr rt::Logger LOG = rt::getLogger("CampaignPopups");

void BasePopup::build() {
    Popup::build();
    buildBase();
    if (isLoaded()) return buildAll();
    _waiting.on(_factory, PopupEvent::ASSET_LOADED, [this] { onFileLoaded(); });
    _waiting.on(_factory, PopupEvent::ASSET_LOAD_FAILED, [this] {
        if (_factory.filesValid(_files)) return;
        _waiting.end();
        send(PopupEvent::POPUP_LOAD_FAILED);
    });
}

void BasePopup::onFileLoaded() {
    if (!isLoaded()) return;
    _waiting.end();
    try {
        buildAll();
    } catch (const rt::LoadError& error) {
        LOG.error("A campaign's popup cannot be built: %s", error.what());
        _base->removeChildren();
        return send(PopupEvent::POPUP_LOAD_FAILED);
    }
    send(PopupEvent::POPUP_LOADED);
}

FileCache BasePopup::assets() const {
    FileCache own;
    if (!isLoaded()) return own;
    for (const std::string& url : _files) own.insert(*_factory.fileCache().find(url));
    return own;
}

std::optional<std::string> BasePopup::getText(std::string_view) const {
    throw APIError("This kind of popup has no texts");
}

void BasePopup::removeAsset(std::string_view) {
    throw APIError("This kind of popup has no assets to remove");
}

void BasePopup::swapAsset(std::string_view) {
    throw APIError("This kind of popup has no assets to swap");
}

void BasePopup::dispose() {
    if (std::exchange(_disposed, true)) return;
    endScopes();
    _base->dispose();
}

void InteractiveImagePopup::buildAll() {
    auto& clip = displayObject().addChild(rt::make<popup::InteractiveImage>(
        rt::readRecord<popup::InteractiveImage::Entry>(data()), _factory.fileCache(), _system));
    on(clip, PopupEvent::BUTTON_CLICK,
       [this](const PopupEvent& click) { send(PopupEvent::BUTTON_CLICK, click); });
}

}  // namespace game::gs

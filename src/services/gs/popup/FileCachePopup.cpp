#include "services/gs/popup/FileCachePopup.h"

#include "runtime/controls/TextInput.h"
#include "services/gs/core/APIError.h"
#include "services/gs/popup/assets/Button.h"
#include "services/gs/popup/assets/Text.h"

namespace game::gs {

using rt::Value;

void FileCachePopup::buildBase() {
    const float width = popup::stageLength(data()["width"].toFloat()),
                height = popup::stageLength(data()["height"].toFloat());
    displayObject().setClipRect(rt::Rect{0, 0, std::max(width, 0.f), std::max(height, 0.f)});
}

void FileCachePopup::buildAll() {
    const std::string now = std::to_string(_system.epochMilliseconds());
    int place = 0;
    for (const Value& entry : data()["assets"].elements()) {
        std::string slot = entry["id"].toString();
        if (slot.empty()) slot = now + "-" + _system.randomString(16);
        _places[slot] = place++;
        if (!entry["defaultAsset"].toBool(true)) continue;
        _assets[slot] = makeAsset(entry);
        _assets[slot]->setName(entry["id"].text());
        displayObject().addChild(_assets[slot]);
    }
    on(displayObject(), rt::REMOVED_FROM_STAGE, [this] { dispose(); });
}

rt::Ref<popup::Asset> FileCachePopup::makeAsset(const Value& entry) {
    const FileCache& files = _factory.fileCache();
    const std::string type = entry["type"].toString();
    if (type == "img")
        return rt::make<popup::Image>(rt::readRecord<popup::Image::Entry>(entry), files, _system);
    if (type == "text") {
        auto text = rt::make<popup::Text>(rt::readRecord<popup::Text::Entry>(entry));
        on(*text, rt::ENTER, [this] { clickOk(); });
        return text;
    }
    if (type != "btn") throw APIError("Invalid Asset Type - " + type);

    auto button = rt::make<popup::Button>(rt::readRecord<popup::Button::Entry>(entry), files, _system);
    for (const auto& type : {PopupEvent::BUTTON_CLICK, PopupEvent::TRANSITION_BUTTON_CLICK})
        on(*button, type, [this, type](const PopupEvent& click) { onClick(type, click); });
    return button;
}

void FileCachePopup::clickOk() {
    const auto ok = _assets.find("ok");
    if (const auto button = ok == _assets.end() ? nullptr : ok->second.as<popup::Button>()) button->click();
}

// The click is reported after all closing animations have ended.
void FileCachePopup::onClick(rt::Message<PopupEvent> type, const PopupEvent& click) {
    const bool isPlain = type.name == PopupEvent::BUTTON_CLICK.name;
    if (isPlain && std::exchange(_clicked, true)) return;

    std::vector<rt::Ref<popup::Asset>> leaving;
    for (const auto& [slot, asset] : _assets)
        if (asset->hasOutro()) leaving.push_back(asset);
    if (leaving.empty()) return send(type, click);

    const auto left = std::make_shared<std::size_t>(leaving.size());
    for (const rt::Ref<popup::Asset>& asset : leaving) {
        once(*asset, rt::COMPLETE, [this, left, type, click] {
            if (--*left == 0) send(type, click);
        });
        asset->triggerOutro();
    }
}

std::optional<std::string> FileCachePopup::getText(std::string_view name) const {
    const auto found = _assets.find(name);
    const auto text = found == _assets.end() ? nullptr : found->second.as<popup::Text>();
    return text ? std::optional(text->text()) : std::nullopt;
}

void FileCachePopup::removeAsset(std::string_view name) {
    const auto found = _assets.find(name);
    if (found == _assets.end()) return;
    found->second->dispose();
    _assets.erase(found);
}

void FileCachePopup::swapAsset(std::string_view name) {
    if (disposed()) return;
    for (const Value& entry : data()["assets"].elements()) {
        if (entry["id"].toString() != name) continue;
        const std::string slot = entry["swapId"].toString();
        removeAsset(slot);
        _assets[slot] = makeAsset(entry);
        _assets[slot]->setName(name);
        const int place = _places.try_emplace(slot, displayObject().numChildren()).first->second;
        displayObject().addChildAt(_assets[slot], place);
    }
}

void FileCachePopup::dispose() {
    BasePopup::dispose();
    _assets.clear();
}

}  // namespace game::gs

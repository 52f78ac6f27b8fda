#include "ui/UIBuilderContainer.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "services/analytics/TrackingManager.h"
#include "services/assets/AssetManager.h"
#include "services/sound/SoundNotification.h"
#include "services/texts/TextManager.h"
#include "ui/UIBuilder.h"

namespace game {

UIBuilderContainer::UIBuilderContainer(rt::Name popupName, std::string_view layoutName)
    : _layoutName(layoutName), _popupName(popupName) {
    setName(popupName);
}

bool UIBuilderContainer::loadLayout() {
    rt::Binder binder;
    bind(binder);
    const rt::Ref<rt::LayoutRoot> loaded = UIBuilder::load(_layoutName, binder);
    _sprite = &addChild(loaded ? loaded : UIBuilder::standInFor(binder));
    _sprite->playTweens("idle");
    return bool(loaded);
}

float UIBuilderContainer::determineScale() const {
    return _sprite->scaleToFit(rt::runtime().stage().size());
}

void UIBuilderContainer::refuseMissing(std::string_view partName) const {
    throw rt::LoadError("Layout \"" + _layoutName + "\": it has no \"" + std::string(partName) + "\"");
}

void UIBuilderContainer::trackOpen(std::string_view popupName) {
    if (popupName.empty()) popupName = _popupName;
    if (!popupName.empty()) Singleton::trackingManager().appPopupShowed(popupName);
}

void UIBuilderContainer::trackClick(std::string_view click_cd, const rt::Value& extraParams,
                                    std::string_view popupPrefix) {
    if (_popupName.empty() || click_cd.empty()) return;
    Singleton::trackingManager().appPopupClicked(std::string(popupPrefix) + _popupName.text(), click_cd, {},
                                                 extraParams);
}

std::string UIBuilderContainer::localized(std::string_view key) {
    return Singleton::textManager().getText(key);
}

rt::Texture UIBuilderContainer::texture(std::string_view name) {
    return Singleton::assetManager().getTexture(name);
}

void UIBuilderContainer::playSound(std::string_view name) {
    SoundNotification::play(name);
}

}  // namespace game

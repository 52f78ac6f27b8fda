#include "features/level/popups/shared/RevampBasePopup.h"

#include "features/rewards/FirstTryWinConfigVO.h"
#include "services/texts/TextManager.h"

namespace game {

namespace {

constexpr float OVERLAY_ALPHA = 0.82f;
}  // namespace

RevampBasePopup::RevampBasePopup(rt::Name popupName, std::string_view layoutName, LevelDef level,
                                 TopBar topBar, BackKey backKey)
    : LevelPopup(popupName, layoutName, std::move(level), backKey), _topBarWish(topBar) {}

void RevampBasePopup::bind(rt::Binder& b) {
    LevelPopup::bind(b);
    b.maybe("headerImage", _headerImage);
}

rt::Ref<rt::DisplayObject> RevampBasePopup::OverlayFactoryWithAlpha() {
    return makeOverlay(OVERLAY_ALPHA);
}

void RevampBasePopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    LevelPopup::onDisplayPopUpTweenComplete(std::move(shown));
    if (!isClosing() && _topBarWish == TopBar::Shown && FirstTryWinConfigVO::get()->showTopHud)
        _topBar.show(*this, "lives");
}

void RevampBasePopup::closePopUp(rt::Action closed, TweenMotion motion) {
    _topBar.remove();
    LevelPopup::closePopUp(std::move(closed), std::move(motion));
}

std::string RevampBasePopup::levelTitle(int number) {
    return Singleton::textManager().getText("level_title", number);
}

std::string_view RevampBasePopup::firstGoalArmature() const {
    return _levelDef.goals.empty() ? "" : _levelDef.goals.front()["armature"].text();
}

std::string RevampBasePopup::resultHeaderKey() const {
    if (_levelDef.mode != "collect_target") return _levelDef.mode;
    return _levelDef.mode + (firstGoalArmature() == "quillon" ? "_quillon_win" : "_vessa_win");
}

// If `headers` names no picture for the key, the layout's picture stays.
void RevampBasePopup::showHeader(const rt::Value& headers, std::string_view key) {
    if (_headerImage && headers.has(key))
        _headerImage->setTexture(texture(headers[key].text()), rt::Image::Fit::KeepSize);
}

void RevampBasePopup::showColorScheme(rt::Image& background) {
    background.setTexture(texture(_isHard ? HARD_BACKGROUND : NORMAL_BACKGROUND), rt::Image::Fit::KeepSize);
    if (auto* ribbon = _sprite->find<rt::Image>("ribbon"); ribbon && _isHard) {
        ribbon->setTexture(texture("header_ribbon_hard"), rt::Image::Fit::KeepSize);
    }
}

}  // namespace game

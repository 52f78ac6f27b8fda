#include "features/level/popups/classic/ClassicLevelPopup.h"

#include "features/events/EventManager.h"
#include "services/assets/AssetManager.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/config/ThemeManager.h"
#include "services/texts/TextManager.h"
#include "ui/time/TextFieldTimerUtil.h"

namespace game {

namespace {

constexpr rt::Color COLOR_WITHOUT_THEME = 0x1388b3;

rt::Color themeColor(std::string_view entry) {
    constexpr std::string_view THEME = "popups_icons";
    return ThemeConfigVO::get()->themes[THEME].has(entry) ? ThemeManager::getColorOf(THEME, entry)
                                                          : COLOR_WITHOUT_THEME;
}

// Black parts are shadows, and stay black.
void changeBackgroundColor(rt::Container* group, rt::Color color, bool visible) {
    if (!group) return;
    group->setVisible(visible);
    for (const auto& child : group->children())
        if (child.as<rt::Image>() && child->tint() != 0) child->setTint(color);
}

}  // namespace

void ClassicLevelPopup::bind(rt::Binder& b) {
    LevelPopup::bind(b);
    b.maybe("image", _image);
    b.maybe("hard_icon", _hard_icon);
    b.maybe("superhard_icon", _superhard_icon);
    b.maybe("spin_banner", _spin_banner);
    b.maybe("prize_notify_container", _prize_notify_container);
}

void ClassicLevelPopup::showModePicture(Moment moment) {
    if (!_image) return;
    const std::string suffix = moment == Moment::Pregame ? "_pregame"
                               : moment == Moment::Win   ? "_win"
                                                         : "_lose";
    const std::string &mode = _levelDef.mode, armature = _levelDef.firstArmature();
    const std::string season = Singleton::themeManager().currentSeasonalName();
    std::string name;
    if (mode == "boss_battle") name = (moment == Moment::Pregame ? "boss_" + armature : "boss") + suffix;
    if (mode == "collect_target") name = "collect_" + armature + suffix;
    if (mode == "clear_tiles") name = "capsule" + suffix;
    if (mode == "path") name = "path_bibbo" + suffix;
    if (mode == "krzd") name = "krzd" + suffix;
    if (mode == "order_fulfillment" && season == ThemeManager::HALLOWEEN)
        name = "order" + suffix + "_halloween";
    if (mode == "order_fulfillment" && season == ThemeManager::CHRISTMAS)
        name = "order" + suffix + "_christmas";
    if (Singleton::assetManager().hasTexture(name))
        _image->setTexture(texture(name), rt::Image::Fit::KeepSize);
}

rt::Container* UIBuilderPopup::ModeBackgrounds::*ClassicLevelPopup::backgroundOfTheMode() const {
    using M = ModeBackgrounds;
    const std::string &mode = _levelDef.mode, armature = _levelDef.firstArmature();
    if (mode == "order_fulfillment") return &M::orderFulfillmentMode;
    if (mode == "clear_tiles") return &M::zelvinMode;
    if (mode == "collect_target" && armature == "quillon") return &M::quillonMode;
    if (mode == "collect_target" && armature == "vessa") return &M::vessaMode;
    if (mode == "krzd") return &M::krzdMode;
    if (mode == "boss_battle") return &M::bossMode;
    return mode == "path" ? &M::bibboMode : nullptr;
}

bool ClassicLevelPopup::setBackground() {
    if (!_backgrounds.quadSprite) return false;
    using M = ModeBackgrounds;
    const auto modes = {&M::orderFulfillmentMode,
                        &M::zelvinMode,
                        &M::vessaMode,
                        &M::quillonMode,
                        &M::krzdMode,
                        &M::bossMode,
                        &M::bibboMode};
    const bool hasAll = std::ranges::all_of(modes, [this](auto mode) { return _backgrounds.*mode; });
    const auto picked = hasAll ? backgroundOfTheMode() : &M::orderFulfillmentMode;
    const rt::Color color = themeColor(_isHard ? "hard" : "normal"), glow = themeColor("hardGlow");
    for (const auto mode : modes) {
        changeBackgroundColor(_backgrounds.*mode, color, mode == picked);
        changeBackgroundColor(_hardBackgrounds.*mode, glow, mode == picked && _isHard);
    }
    changeBackgroundColor(_backgrounds.quadSprite, color, true);
    changeBackgroundColor(_hardBackgrounds.quadSprite, glow, _isHard);
    return true;
}

void ClassicLevelPopup::dressGoals(rt::Container* pieceContainer) {
    if (!pieceContainer) return;
    if (!_isHard) return pieceContainer->setY(pieceContainer->y() - HARD_LEVEL_SHIFT);
    if (auto* plate = pieceContainer->childByName<rt::Image>("keep_playing"))
        plate->setTexture(texture("keep_playing_hard"), rt::Image::Fit::KeepSize);
}

void ClassicLevelPopup::showHardMarks(bool wheelBanner) {
    if (!_isHard || !hardLevelsSpin()) return;
    for (rt::DisplayObject* banner : {_spin_banner, _prize_notify_container})
        if (banner) banner->setVisible(wheelBanner && _levelTreatment != HardLevelDataVO::NONE);
    if (_hard_icon) _hard_icon->setVisible(_levelTreatment == HardLevelDataVO::HARD);
    if (_superhard_icon) _superhard_icon->setVisible(_levelTreatment == HardLevelDataVO::SUPER_HARD);
}

void ClassicLevelPopup::startEventTimer(const EventDef* event, rt::TextField* timerText) {
    if (!event || !timerText) return;
    EventManager& events = Singleton::eventManager();
    if (TextFieldTimerUtil* round = EventTerritoryDef::timerUtil(*event))
        return round->addTextField(*timerText);
    events.startTimer(*timerText, event->id);
}

bool ClassicLevelPopup::hardLevelsSpin() {
    return BootstrapConfig::getFeaturesConfig()->hard_level_spinner_enabled;
}

std::string ClassicLevelPopup::titleOf(int levelNumber) {
    return Singleton::textManager().getText("level_title", levelNumber);
}

}  // namespace game

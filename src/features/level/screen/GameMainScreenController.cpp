#include "features/level/screen/GameMainScreenController.h"

#include "board/session/GameController.h"
#include "features/level/screen/CalloutLettering.h"
#include "features/level/screen/GameMainScreen.h"
#include "features/level/screen/LevelScenery.h"
#include "features/settings/SettingsPopUp.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/layers/UIOverlayManager.h"
#include "runtime/Runtime.h"
#include "services/BuildConfig.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/BoardNotifications.h"
#include "services/sound/Sounds.h"
#include "services/texts/TextManager.h"
#include "ui/popups/FLPopUpManager.h"

namespace game {
namespace {

enum Mode { TILES = 1, TARGETS = 2, OTHERS = 4 };

struct CascadeCallout {
    int depth, modes;
    std::string_view text;
    rt::Name voice;
};

constexpr CascadeCallout CALLOUTS[] = {
    {3, OTHERS, "callout_thatswonderful", Sounds::SOUND_VOICE_WENNA_THATSWONDERFUL},
    {3, OTHERS, "callout_ohmy", Sounds::SOUND_VOICE_BIBBO_OHMY},
    {3, TILES | TARGETS | OTHERS, "callout_alright", Sounds::SOUND_VOICE_ALLRIGHT},
    {3, TILES | TARGETS | OTHERS, "callout_zibbity", Sounds::SOUND_VOICE_ZIBBIDY},
    {6, OTHERS, "callout_ohboy", Sounds::SOUND_VOICE_MORKO_OHBOY},
    {6, TARGETS | OTHERS, "callout_wowthatsimpressive", Sounds::SOUND_VOICE_VESSA_WOWTHATSIMPRESSIVE},
    {6, TILES | OTHERS, "callout_sweethighfive", Sounds::SOUND_VOICE_ORLO_SWEETHIGHFIVE},
    {9, TILES | TARGETS | OTHERS, "callout_thatsawesome", Sounds::SOUND_VOICE_THATSAWESOME},
    {9, OTHERS, "callout_ohgodyes", Sounds::SOUND_VOICE_ORLO_OHGODYES},
    {9, TILES | OTHERS, "callout_thatwasterrific", Sounds::SOUND_VOICE_ZELVIN_THATWASTERRIFIC},
    {9, OTHERS, "callout_ohhohoyou", Sounds::SOUND_VOICE_BIBBO_OHHOHOYOU},
};

bool isKeptFromSettingsByTutorial() {
    return Singleton::tutorialManager().started() && !Singleton::sessionFlags().aiMode &&
           !UIOverlayManager::instance()._allowSettings;
}

bool isSettingsPopupUp() {
    return std::ranges::any_of(FLPopUpManager::getAllPopUps(), [](const rt::Ref<rt::DisplayObject>& popup) {
        return bool(popup.as<SettingsPopUp>());
    });
}

}  // namespace

void GameMainScreenController::build() {
    using namespace NotificationType;
    prepareCallouts();
    tap(&_screen.scenery()->settingsButton(), [this] { onSettingsTrigger(); });
    on(bus(), ANDROID_BACK_PRESSED, [this] { onBackPressed(); });
    on(bus(), FORCE_PAUSE, [this] { onSettingsTrigger(); });
    on(bus(), BLOCKS_MATCH, [this](int depth) { callOutCascade(depth); });
    once(bus(), PLAY_FANFARE, [this] {
        _won = true;
        _screen.showJamSlider();
    });
}

// Draws the callouts' letters one text at a time: all at once would stall the game for two frames.
void GameMainScreenController::prepareCallouts() {
    constexpr double SECONDS_APART = 0.1;
    std::vector<std::string_view> keys{"text_no_matches", "text_oom", "callout_snorkinsweet"};
    for (const CascadeCallout& callout : CALLOUTS) keys.push_back(callout.text);
    for (std::size_t i = 0; i < keys.size(); ++i)
        after(double(i) * SECONDS_APART,
              [key = keys[i]] { prepareCallout(Singleton::textManager().getText(key)); });
}

void GameMainScreenController::onSettingsTrigger() {
    const IObjectiveManager* mode = Singleton::gameController().objectiveManager();
    if (!mode || !mode->settingsEnabled()) return;
    if (!Singleton::gameController().board().interactable() || isKeptFromSettingsByTutorial()) return;
    if (isSettingsPopupUp() && !Singleton::buildConfig().LEVEL_MAP_DEV_MODE) return;
    rt::make<SettingsPopUp>(_screen.level())->displayPopUp();
}

// The back key opens the settings, but never below a popup, even if that popup ignores the key.
void GameMainScreenController::onBackPressed() {
    if (!FLPopUpManager::getCurrentPopUp()) onSettingsTrigger();
}

void GameMainScreenController::callOutCascade(int depth) {
    if (_won || Singleton::gameController().matchManager().complete()) return;
    if (Singleton::gameController().board().objectiveManager().skipMoveIncrement())
        return;  // the boss has caused this cascade
    const std::string& name = _screen.gameMode();
    const Mode mode = name == "clear_tiles" ? TILES : name == "collect_target" ? TARGETS : OTHERS;

    std::vector<const CascadeCallout*> fitting;
    for (const CascadeCallout& callout : CALLOUTS)
        if (callout.depth == depth && callout.modes & mode) fitting.push_back(&callout);
    if (fitting.empty()) return;

    const CascadeCallout& chosen = *rt::runtime().random().pick(fitting);
    _screen.showTextSlider(chosen.text);
    SoundNotification::play(chosen.voice);
}

}  // namespace game

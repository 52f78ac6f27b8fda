// The race on the screen: five boats on a lake
//
// Each time this popup opens, it updates the round and animates what has changed since the player last saw
// it. If the race is over, the popup closes by itself and leads to the podium, the prizes and the next start.
//
// There are two versions. In the default one, the race begins when the popup is created, and the button leads
// to the next level. In the variant, the rivals are hidden until the player starts the race with the button;
// after that, the button only closes the popup.
#pragma once
#include "features/events/race/RaceEventTracking.h"
#include "features/events/race/TimeBotCreator.h"
#include "features/events/race/popups/RaceLanes.h"
#include "features/rewards/RewardsTooltip.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

class LoadingOverlay;
class TextFieldTimerUtil;

class RaceEventMainPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "race_event_main_popoup";  // the spelling that analytics expects

    std::function<void()> playLevel;  // called by the button; if empty, the button opens the next level

protected:
    RaceEventMainPopup();

    void bind(rt::Binder&) override;
    void init() override;
    void trackOpen(std::string_view) override { RaceEventTracking().trackPopupShown(NAME.text()); }

    void setActiveInstance();
    void createRaceRound();
    void showRound();  // first as the player last saw it, then updated
    void animateProgress();
    void setPlayable(bool);
    void startTutorialIfNew();
    void trackButton(std::string_view clickCode) const {
        RaceEventTracking().trackPopupClick(NAME.text(), clickCode);
    }
    virtual void onPlayButton() = 0;

    RaceEventPersistence& _race;
    const Config<RaceEventConfigVO> _config;
    RaceEventRandomAvatarSelector _avatarSelector;
    RaceEventInstanceVO _instance;
    std::shared_ptr<RaceRoundWithBots> _round;  // the podium also needs it
    rt::Ref<TextFieldTimerUtil> _countdown;
    const rt::Ref<RaceLanes> _lanes = rt::make<RaceLanes>();
    ContainerButton* _playButton = nullptr;
    rt::TextField* _playBtnText = nullptr;

private:
    void startCountdown();
    void finishRound();
    RaceLanes::Progress progress() const;
    void openRewardsOfPlace(int place);
    void explainPrizes();
    void showCount(int levels);
    void stepCounter(int from, int to, double seconds);

    int _levelsSeen = 0;
    bool _isTutorialRunning = false;
    rt::Weak<RewardsTooltip> _tooltip;
    ContainerButton *_exitButton = nullptr, *_helpButton = nullptr, *_offlineButton = nullptr,
                    *_toolsButton = nullptr;
    rt::TextField *_levelCounter = nullptr, *_time = nullptr, *_description = nullptr;
    rt::DisplayObject *_clock = nullptr, *_levels = nullptr;
};

class RaceEventMainPopupHMDefault : public RaceEventMainPopup {
public:
    RaceEventMainPopupHMDefault() { createRaceRound(); }

private:
    void init() override;
    void postInit() override;
    void onPlayButton() override;
};

class RaceEventMainPopupHMVariant : public RaceEventMainPopup {
private:
    void init() override;
    void postInit() override;
    void onPlayButton() override;
    void revealRivals();

    bool _raceStarted = _race.isRoundActive();
    LoadingOverlay* _waiting = nullptr;
};

struct RaceEventMainPopupFactory {
    rt::Ref<RaceEventMainPopup> getMainPopup() const;
};

}  // namespace game

// The popup after a win
//
// What the level pays was granted before this popup opens; the popup only shows it. The prizes of contests
// are granted here, just before their chests open.
//
// The popup's parts start each other by messages on the bus: when the stars have landed they send
// "startBadgeAnimation", then the badge appears and sends "startBounceRewards", then the strip of rewards
// counts up to its multiplier and sends "rewardsBounceFinish", and then the buttons appear. Without a badge
// the strip starts at once. However the popup is closed, the game continues with what follows the level.
#pragma once
#include "features/level/popups/LevelResult.h"
#include "features/level/popups/shared/RevampBasePopup.h"

#include <deque>

namespace game {

class CiclingEventsElement;

// Decides where the game goes when the level-won popup closes.
struct PostGameRevampPopupController {
    static void onClose(const LevelDef&);
};

class PostGameRevampPopup : public RevampBasePopup {
public:
    static constexpr rt::Name NAME = "PostGameRevampPopup";

    explicit PostGameRevampPopup(LevelResult);

    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;
    void closePopUpFromBackButton() override;
    void onExit() override;

private:
    // A part, and its position when there is no strip of events.
    struct Movable {
        rt::Container* part = nullptr;
        rt::DisplayObject* smallPosition = nullptr;
    };

    void bind(rt::Binder&) override;
    void init() override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;

    void setBackgrounds();
    void useCompactLayout();
    void addStars();
    void addRewards();
    void addBadge();
    void celebrate(rt::Point starOnStage);
    void showButtons();
    void onStarsCounted();

    void payEventRewards();
    void payNextVersusEvent();
    void showNextMilestone();
    void onMilestoneSeen();

    std::deque<std::string> _versusEvents;
    std::deque<std::string> _milestones;
    rt::Scope _milestoneWatch{*this};
    bool _compact = true, _celebrating = false, _starsCounted = false, _eventsPaid = false;

    CiclingEventsElement* _ciclingStrip = nullptr;
    rt::TextField* _levelLabel = nullptr;
    rt::Container *_popup = nullptr, *_ciclingEvents = nullptr;
    Movable _buttonClose, _buttonMapContainer, _rewardsContainer, _starsContainer, _badgePosition;
    rt::DisplayObject *_buttonMap = nullptr, *_closeButtonImage = nullptr;
    rt::DisplayObject *_buttonFacebook = nullptr, *_offer = nullptr;
    rt::DisplayObject *_popupBackground = nullptr, *_popupBackgroundHard = nullptr;
    rt::DisplayObject *_popupBackgroundSmall = nullptr, *_popupBackgroundHardSmall = nullptr;
    rt::DisplayObject *_popupBg = nullptr, *_popupBgSmall = nullptr;
    rt::DisplayObject *_levelLabelSmallPosition = nullptr, *_headerImageSmallPosition = nullptr;
    rt::DisplayObject* _popupAlternativePosition = nullptr;
};

}  // namespace game

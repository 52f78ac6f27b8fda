#pragma once
#include "features/level/popups/shared/RevampBasePopup.h"
#include "services/bus/StartGameDef.h"

namespace rt {
class Group;
}

namespace game {

class UIBuilderUIElement;

// The popup before a level: its number, what a win on this attempt would pay, and the boosters to choose. The
// play button sends "startGame" after the popup has closed; closing the popup sends "cancelPreGame".
class PregameRevampPopup : public RevampBasePopup {
public:
    static constexpr rt::Name NAME = "PregameRevampPopup";

    explicit PregameRevampPopup(LevelDef, RequestStartGameDef = {});

    void initUI();  // builds everything that depends on the player's state; may be called again
    void onExit() override;
    void closePopUpFromBackButton() override;

private:
    void bind(rt::Binder&) override;
    void init() override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;

    void setHeaderImage();
    void setBadgeUI();
    void setHardUI();
    void setPregameBoostersUI();
    void setStarsAndRewards();
    void setBottomContainer();
    rt::Ref<UIBuilderUIElement> makeBottomElement();
    void putAtBottom(rt::Ref<UIBuilderUIElement>);

    void onBuyPGB(std::string_view boosterName);
    void onVideo();
    void onVideoPaid(const std::string& boosterName);
    void onConnect();
    void onPlayTriggered();

    RequestStartGameDef _request;
    float _playButtonX = 0, _popupContainerY = 0;
    rt::Weak<rt::DisplayObject> _videoSlot;
    rt::Handle _accountChange;

    rt::Image* _popupBackground = nullptr;
    rt::TextField *_levelText = nullptr, *_hardText = nullptr, *_boostersTitle = nullptr;
    rt::Container *_popupContainer = nullptr, *_bottomContainer = nullptr;
    rt::Container *_hardContainer = nullptr, *_bubblesContainer = nullptr, *_winStreakContainer = nullptr;
    rt::Container* _spinBanner = nullptr;
    rt::Container *_tryBadgeContainer = nullptr, *_starsContainer = nullptr, *_rewardsContainer = nullptr;
    rt::Group* _pregameBoostersLayout = nullptr;
    std::array<rt::Container*, 3> _slotHolders{};
    ContainerButton *_button_next = nullptr, *_exitButton = nullptr, *_connectButton = nullptr;
};

}  // namespace game

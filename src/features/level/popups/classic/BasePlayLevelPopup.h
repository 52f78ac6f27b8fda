#pragma once
#include "features/level/popups/classic/ClassicLevelPopup.h"
#include "features/level/popups/shared/GoalPieces.h"
#include "services/bus/StartGameDef.h"

namespace game {

class PreLevelBoosters;

// The older popup before a level: its number, its mode's picture and the boosters to take along. Play sends
// "startGame" once the popup has gone; every other way out sends "cancelPreGame".
class BasePlayLevelPopup : public ClassicLevelPopup {
public:
    static inline rt::Weak<BasePlayLevelPopup> testInstance;

    virtual void onLeftBtnClick();  // play
    void onExit() override;
    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;
    PreLevelBoosters* testBoosterInstance() const { return prelevelBoosters; }

protected:
    // Without a layout's name it takes the one that an event or a hard level wants.
    BasePlayLevelPopup(rt::Name popupName, std::string_view layoutName, LevelDef, RequestStartGameDef);

    void bind(rt::Binder&) override;
    void init() override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;
    void setCollectionPieces();
    void setBackground();
    void addQuestBoostBadge(rt::Container* holder);
    void onUserDataChange() const;
    const EventDef* event() const;
    virtual rt::Action onPlayCallback(StartGameDef) const;  // what starts the level once the popup has gone
    bool closeQuietly();  // as a cancel, but nobody is told; false if it is leaving already

    RequestStartGameDef _request;
    PreLevelBoosters* prelevelBoosters = nullptr;
    ContainerButton *_button_next = nullptr, *_button_facebook_share = nullptr, *_ad_button = nullptr;
    rt::TextField* _text_header = nullptr;
    rt::Image* _playButtonImage = nullptr;
    rt::Container* _boostAdCollectionContainer = nullptr;

private:
    void addBoosterPicker();
    void addHand();
    static void exitCallback();

    bool _forceExit = true;  // until the player has chosen a way out
    GoalPieces _pieces;
    ContainerButton* _button_close = nullptr;
    rt::DisplayObject* _boosterElement = nullptr;
    rt::Container *_boostCollectionContainer = nullptr, *_pieceContainer = nullptr;
};

}  // namespace game

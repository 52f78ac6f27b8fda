#pragma once
#include "features/level/popups/classic/ClassicLevelPopup.h"
#include "features/level/popups/shared/GoalPieces.h"
#include "services/bus/StartGameDef.h"

namespace game {

class PreLevelBoosters;

// The older popup before a level: its number, its mode's picture and the boosters to choose. The play button
// sends "startGame" after the popup has closed; every other way to close it sends "cancelPreGame", except
// closeQuietly().
class BasePlayLevelPopup : public ClassicLevelPopup {
public:
    static inline rt::Weak<BasePlayLevelPopup> testInstance;

    virtual void onLeftBtnClick();  // play
    void onExit() override;
    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;
    PreLevelBoosters* testBoosterInstance() const { return prelevelBoosters; }

protected:
    // With an empty layoutName, the popup uses the layout of the event or of the hard level.
    BasePlayLevelPopup(rt::Name popupName, std::string_view layoutName, LevelDef, RequestStartGameDef);

    void bind(rt::Binder&) override;
    void init() override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;
    void setCollectionPieces();
    void setBackground();
    void addQuestBoostBadge(rt::Container* holder);
    void onUserDataChange() const;
    const EventDef* event() const;
    virtual rt::Action onPlayCallback(StartGameDef) const;  // starts the level once the popup has closed
    bool closeQuietly();  // like a cancel, but without "cancelPreGame"; false if it is already closing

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

    bool _forceExit = true;  // if still true when the popup closes, that counts as a cancel
    GoalPieces _pieces;
    ContainerButton* _button_close = nullptr;
    rt::DisplayObject* _boosterElement = nullptr;
    rt::Container *_boostCollectionContainer = nullptr, *_pieceContainer = nullptr;
};

}  // namespace game

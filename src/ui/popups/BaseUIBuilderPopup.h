// The life of a popup
//
// A popup is made when it is queued, and built only when it is shown: `bind` lists the parts that it needs
// from its layout and `init` fills and wires them. It then slides in over its overlay. Closing happens once,
// however often it is requested: the popup ignores all input, slides out, lets the queue show the next one,
// leaves the stage, and only then runs its callbacks, so they may open another popup or change the screen.
//
// The popup times its arrival and departure itself, without its tweens, so a tween that is stopped or
// replaced cannot leave the player in front of a dead overlay. For the same reason a popup whose `init`
// throws is not shown but leaves through `onExit`, as if the player had dismissed it.
#pragma once
#include "ui/UIBuilderContainer.h"
#include "ui/popups/PopupTweens.h"

namespace game {

class BaseUIBuilderPopup : public UIBuilderContainer {
public:
    static constexpr std::string_view OVERLAY_NAME = "overlay";
    static constexpr rt::Message<> CLOSE_POPUP{"closePopup"};  // sent by the popup when it starts to close

    enum class BackKey {
        Ignored,
        Closes,
        ClosesOnceRead,  // not while the key may still be meant for what was here before
    };
    enum class Modality { Modal, LetsTouchesThrough };
    enum class State { Waiting, Open, Closing, Closed };
    enum class Kind {
        Plain,
        Reward,    // at the front of the queue, it keeps its place when another popup asks for the front
        Lives,     // does not block a purchase, unlike most popups
        Vignette,  // stays in front of popups that open after it
        Callout,   // never counts as the current popup
    };
    using OverlayFactory = std::function<rt::Ref<rt::DisplayObject>()>;

    // `shown` is called when the popup has arrived. Null means the default motion or overlay.
    virtual void pushToQueue(rt::Action shown = nullptr, TweenMotion = nullptr, OverlayFactory = nullptr);
    void insertFirstInQueue(rt::Action shown = nullptr, TweenMotion = nullptr);
    void forceInsertFirstInQueue(rt::Action shown = nullptr, TweenMotion = nullptr);
    virtual void displayPopUp(rt::Action shown = nullptr);  // at once, outside the queue

    virtual void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr);
    void closeThen(rt::Action closed) { closePopUp(std::move(closed)); }
    virtual void closePopUpFromBackButton() { closePopUp(); }
    virtual void onExit() { closePopUp(); }  // the close button, and "force_close_popups"
    void setExitCallback(rt::Action callback) { _onExitCallback = std::move(callback); }

    State state() const { return _state; }
    Kind kind() const { return _kind; }
    bool isInitialized() const { return _sprite != nullptr; }
    bool hasPriority() const { return _isPriority; }  // stays open when a tutorial closes the others
    BackKey backKey() const { return _backKey; }
    bool androidBackButtonEnabled() const { return _backKey != BackKey::Ignored; }

protected:
    BaseUIBuilderPopup(rt::Name popupName, std::string_view layoutName, BackKey = BackKey::Ignored,
                       Modality = Modality::Modal);

    virtual void init();        // an override calls its base first
    virtual void postInit() {}  // called when it is on the stage and centred
    virtual void onDisplayPopUpTweenComplete(rt::Action shown);
    virtual void onExitCallback();  // called after the popup has left, and after the callback of closePopUp
    virtual void centerPopup();     // also called after every resize
    virtual rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha();
    static rt::Ref<rt::DisplayObject> makeOverlay(float alpha);

    void runTweens(const TweenRecords&, rt::Action then = nullptr);  // `then` runs when all have ended
    void onButtonClick(std::string_view click_cd, std::string_view popupPrefix = {}) {
        trackClick(click_cd, {}, popupPrefix);
    }
    bool isClosing() const { return _state >= State::Closing; }

    Kind _kind = Kind::Plain;
    BackKey _backKey;
    bool _isPriority = false;
    TweenMotion _tweenMotion;
    OverlayFactory _overlay;
    rt::Action _actionCallback;

private:
    bool initOrRefuse();
    void addToPopupLayer();
    void onStageResize();
    void runTween(const TweenRecord&);
    void onClosePopUpTweenComplete(rt::Action closed);

    Modality _modality;
    State _state = State::Waiting;
    rt::Action _onExitCallback;
    rt::Scope _whileOpen{*this};
};

}  // namespace game

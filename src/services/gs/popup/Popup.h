#pragma once
#include "runtime/display/Container.h"
#include "services/gs/popup/FileCache.h"

namespace game::gs {

// The events of a campaign's popup, its buttons and its files.
struct PopupEvent {
    static constexpr rt::Message<PopupEvent> BUTTON_CLICK{"VANTOR_BUTTON_CLICK"};
    static constexpr rt::Message<PopupEvent> TRANSITION_BUTTON_CLICK{"VANTOR_TRANSITION_BUTTON_CLICK"};
    static constexpr rt::Message<PopupEvent> POPUP_LOADED{"VANTOR_POPUP_LOADED"};
    static constexpr rt::Message<PopupEvent> POPUP_LOAD_FAILED{"VANTOR_POPUP_LOAD_FAILED"};
    static constexpr rt::Message<PopupEvent> TIMER_EXPIRED{"VANTOR_TIMER_EXPIRED"};
    static constexpr rt::Message<PopupEvent> ASSET_LOADED{"VANTOR_ASSET_LOADED"};
    static constexpr rt::Message<PopupEvent> ASSET_LOAD_FAILED{"VANTOR_ASSET_LOAD_FAILED"};

    rt::Value data;  // {id} of the button, or {asset: the file's address}

    std::string id() const { return data["id"].toString(); }
};

// A popup that the server describes, in a campaign's "popup". Its size is known from the start; its content
// is built when its last file has arrived. Each popup object can be shown only once. A click on a button
// starts the closing animations, and is reported when they have ended.
class Popup : public rt::EventDispatcher {
public:
    virtual bool isLoaded() const = 0;
    virtual bool hasDisplayObject() const = 0;
    virtual rt::Container& displayObject() const = 0;  // owned by the popup, even when it is not on the stage
    virtual const rt::Value& data() const = 0;         // the campaign's "popup"
    virtual FileCache assets() const = 0;              // the popup's files; empty until all have arrived

    // These functions find assets by the names in the campaign's document. `getText` returns no value if
    // there is no such text. `swapAsset("b")` shows asset b in place of asset a if b has "swapId": "a".
    virtual std::optional<std::string> getText(std::string_view name) const = 0;
    virtual void removeAsset(std::string_view name) = 0;
    virtual void swapAsset(std::string_view name) = 0;

    // After a BUTTON_CLICK, no other is sent until this is called. TRANSITION_BUTTON_CLICK is always sent.
    virtual void rearm() = 0;
    virtual void dispose() = 0;
};

}  // namespace game::gs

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

// A popup that the server describes, in a campaign's "popup". It has its size at once, in stage units, and
// fills itself when its last file has come; it lives for one showing. It reports clicks on its buttons once
// their animations are over: only the first on a plain button, but every one on a button that may be swapped.
class Popup : public rt::EventDispatcher {
public:
    virtual bool isLoaded() const = 0;
    virtual bool hasDisplayObject() const = 0;
    virtual rt::Container& displayObject() const = 0;  // owned by the popup, also off the stage
    virtual const rt::Value& data() const = 0;         // the campaign's "popup"
    virtual FileCache assets() const = 0;              // its files; empty until all have come

    // Assets by the names that the document gives them. Swapping one in fills the place that it names.
    virtual std::optional<std::string>
    getText(std::string_view name) const = 0;  // none: there is no such text
    virtual void removeAsset(std::string_view name) = 0;
    virtual void swapAsset(std::string_view name) = 0;

    virtual void rearm() = 0;  // accepts another click, if the last one had no effect
    virtual void dispose() = 0;
};

}  // namespace game::gs

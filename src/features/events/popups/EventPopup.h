#pragma once
#include "features/events/EventDef.h"
#include "ui/popups/PopupClasses.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// A popup about one live event. It has a copy of the event, because the event may end or change meanwhile. If
// the event ends while the popup waits in home's queue, the popup is not shown.
class EventPopup : public UIBuilderPopup {
public:
    void displayPopUp(rt::Action shown = nullptr) override;

    // The factory for PopupClasses. Returns null if the event is gone.
    template <class Popup> static rt::Ref<BaseUIBuilderPopup> named(const PopupContext& context) {
        const EventDef* event = eventOf(context);
        return event ? rt::make<Popup>(*event) : nullptr;
    }
    static const EventDef* eventOf(const PopupContext&);

    // Plays the vignette, then calls `then`. Skips a vignette that the player has watched, and all vignettes
    // while the story (NarrativeManager), which replaces them, is switched on.
    static void afterVignette(const std::string& vignette, const std::function<void()>& then);
    static void openMap(const std::string& eventId);  // closes all other popups
    static bool tellIfOffline(std::string_view textKey, std::string_view buttonKey = {});
    static std::string questIconOf(const EventDef&);  // the event's badge if it has no quest

    static void showPrizes(rt::Container& place, const Rewards&, float width, float largestScale = 1);

protected:
    EventPopup(rt::Name popupName, std::string_view layoutName, EventDef event, BackKey backKey)
        : UIBuilderPopup(popupName, layoutName, backKey), _event(std::move(event)) {}

    void bind(rt::Binder&) override;
    void init() override;  // starts the countdown

    bool hasExpired() const;
    void exitWhenItExpires();
    void showHelp() const;
    void showBalance(rt::TextField&, const std::string& currency);  // the text stays up to date

    const EventDef _event;
    rt::TextField* _timerText = nullptr;
};

}  // namespace game

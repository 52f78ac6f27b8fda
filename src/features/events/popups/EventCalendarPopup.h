#pragma once
#include "features/events/popups/EventPopup.h"
#include "features/store/AbstractStoreObject.h"

namespace game {

// The days of a login event: claimed, missed, today's and future ones. A missed day with a special prize can
// be bought.
class EventCalendarPopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "EventCalendarPopup";
    explicit EventCalendarPopup(const EventDef&);

private:
    void bind(rt::Binder&) override;
    void init() override;
    rt::Container* containerOf(const EventGoalDef& day) const;
    void prepareDay(const EventGoalDef&, rt::Container&);
    void drawCalendar();
    void drawDay(const EventGoalDef&, rt::Container&) const;
    void buyDay(const std::string& dayId);
    void show(const Rewards& granted);
    void openCurrencyStore() const;

    AbstractStoreObject _missedDay;
    const EventGoalDef* _today = nullptr;  // belongs to `_event`
    rt::Container* _containerDays = nullptr;
    ContainerButton *_claimBtn = nullptr, *_button_close = nullptr, *_addCoal = nullptr;
    rt::TextField *_claimDesc = nullptr, *_calendarEndDesc = nullptr, *_coalText = nullptr;
};

}  // namespace game

#include "features/events/popups/EventCalendarPopup.h"

#include "features/events/EventManager.h"
#include "features/events/EventRewardManager.h"
#include "features/events/popups/EventCurrencyPopups.h"
#include "runtime/text/TextField.h"
#include "services/bus/NotificationType.h"
#include "services/device/CrashUploader.h"
#include "services/player/User.h"
#include "ui/ContainerButton.h"

namespace game {
namespace {

const PopupClasses::Entry ENTRY{EventCalendarPopup::NAME, EventPopup::named<EventCalendarPopup>};

const LoginEventManager& days() {
    return Singleton::eventManager().loginEventManager();
}

}  // namespace

EventCalendarPopup::EventCalendarPopup(const EventDef& event)
    : EventPopup(NAME, event.layoutOf(EventPopupDef::CALENDAR, "event_holidaily_login_popup"), event,
                 BackKey::Ignored) {}

void EventCalendarPopup::bind(rt::Binder& b) {
    EventPopup::bind(b);
    b.maybe("containerDays", _containerDays);
    b.need("claimBtn", _claimBtn);
    b.need("claimDesc", _claimDesc);
    b.need("calendarEndDesc", _calendarEndDesc);
    b.need("button_close", _button_close);
    b.need("addCoal", _addCoal);
    b.need("coalText", _coalText);
}

void EventCalendarPopup::init() {
    EventPopup::init();
    const bool hasRecord = Singleton::user().getEventProgress(_event.id).isObject();
    if (!hasRecord || !_containerDays || !_event.login) {
        Singleton::crashUploader().uploadErrorCustomText(
            hasRecord ? std::string("Bad calendar layout for ").append(_event.id)
                      : "No user progress for login calendar");
        return closePopUp();
    }
    _missedDay = rt::readRecord<AbstractStoreObject>(_event.login->missedDayStoreObject);
    for (const EventGoalDef& day : _event.getGoals())
        if (rt::Container* container = containerOf(day)) prepareDay(day, *container);
    drawCalendar();
    showBalance(*_coalText, _missedDay.currency_type);

    on(bus(), NotificationType::SERVER_TIME_UPDATED, [this] { drawCalendar(); });
    tap(_claimBtn, [this] { show(Singleton::eventRewardManager().claimGoalRewards(_event, _today->id)); });
    tap(_addCoal, [this] { openCurrencyStore(); });
    tap(_button_close, [this] { closePopUp(); });
    exitWhenItExpires();
}

rt::Container* EventCalendarPopup::containerOf(const EventGoalDef& day) const {
    const auto number = &day - _event.getGoals().data() + 1;
    return _containerDays->childByName<rt::Container>(
        std::string("containerDay_").append(std::to_string(number)));
}

void EventCalendarPopup::prepareDay(const EventGoalDef& day, rt::Container& container) {
    constexpr float MARGINS = 28, PRIZE_SCALE = 0.8f;
    const bool isClaimed = _event.progress().hasClaimed(day.id);
    if (auto* prizes = container.find<rt::Container>("prizes"))
        showPrizes(*prizes,
                   isClaimed ? day.rewards
                             : Singleton::rewardGeneralSystem().validateRewardFromRewards(day.rewards),
                   part(container, "day_closed").width() - MARGINS, PRIZE_SCALE);
    if (auto* pay = container.find<ContainerButton>("payBtn")) {
        part<rt::TextField>(*pay, "costTF").setText(std::to_string(_missedDay.price()));
        tap(pay, [this, id = day.id] { buyDay(id); });
    }
    if (auto* marks = container.find<rt::Container>("containerTodayAnim"); marks && marks->numChildren() == 2)
        tween(marks->childAt(0), 0.1).alpha(0).yoyo().repeatDelay(0.2).endless();
}

void EventCalendarPopup::drawCalendar() {
    _today = days().getCurrentGoalDef(_event);
    for (const EventGoalDef& day : _event.getGoals())
        if (rt::Container* container = containerOf(day)) drawDay(day, *container);

    const bool canClaim = _today && !_event.progress().hasClaimed(_today->id);
    _claimBtn->setVisible(canClaim);
    _claimDesc->setVisible(canClaim);
    _calendarEndDesc->setVisible(!canClaim);
    const std::string farewell = _event.getPopup(EventPopupDef::CALENDAR).value_or(EventPopupDef{}).message3;
    if (_today && _today == &_event.getGoals().back() && !farewell.empty())
        _calendarEndDesc->setText(localized(farewell));
}

void EventCalendarPopup::drawDay(const EventGoalDef& day, rt::Container& container) const {
    const bool special = days().isRewardSpecial(_event, day), claimed = _event.progress().hasClaimed(day.id);
    const bool today = _today && _today->id == day.id, future = _today && day.endTime > _today->endTime;
    const bool missed = !claimed && !today && !future;

    const auto show = [&container](std::string_view name, bool visible) {
        if (rt::DisplayObject* child = container.find(name)) child->setVisible(visible);
    };
    for (const auto& [name, visible] : {std::pair{"day_closed", (today && !claimed) || future},
                                        {"day_missed", missed},
                                        {"day_opened", claimed}}) {
        show(name, visible && !special);
        show(std::string(name).append("_special"), visible && special);
    }
    show("payBtn", special && missed);
    show("containerWindow", claimed);
    show("window_label", !today);
    show("window_label_today", today);
    show("containerTodayAnim", today);
    if (rt::DisplayObject* prizes = container.find("prizes")) prizes->setAlpha(claimed || missed ? 0.45f : 1);
}

void EventCalendarPopup::buyDay(const std::string& dayId) {
    if (Singleton::user().getCurrencyBalance(_missedDay.currency_type) < _missedDay.price())
        return openCurrencyStore();
    const Rewards granted = Singleton::eventRewardManager().claimGoalRewards(_event, dayId);
    if (!std::ranges::all_of(granted, &RewardDef::empty)) std::ignore = _missedDay.buy();
    show(granted);
}

void EventCalendarPopup::show(const Rewards& granted) {
    drawCalendar();
    Singleton::rewardGeneralSystem().showPopup(granted, {.mode = RewardShow::AtOnce});
}

void EventCalendarPopup::openCurrencyStore() const {
    rt::make<EventCurrencyStorePopup>(_event, _missedDay.currency_type)->displayPopUp();
}

}  // namespace game

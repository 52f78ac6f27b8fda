#include "features/events/modules/PreEventDef.h"

#include "features/events/EventManager.h"
#include "runtime/clock/TimeSource.h"
#include "services/Singleton.h"
#include "services/player/User.h"

namespace game {
namespace {

constexpr std::string_view TICKET = Rewarder::REWARD_WEEKEND_LEAGUE_KEY;

}  // namespace

rt::BitFlag PreEventDef::getPreEventState(const EventDef& event) const {
    rt::BitFlag state;
    if (Singleton::eventManager().getActiveEventById(event.id))
        state.addFlag(PRE_EVENT_STATE_STARTED);
    else if (endTime <= double(rt::now()))
        state.addFlag(PRE_EVENT_STATE_END);
    if (Singleton::user().getEventCurrency(TICKET) >= registration["amount"].toInt())
        state.addFlag(PRE_EVENT_STATE_ENOUGH_KEYS);
    if (event.progress().registered) state.addFlag(PRE_EVENT_STATE_REGISTERED);
    return state;
}

bool PreEventDef::registerToEvent(const EventDef& event) const {
    const int price = registration["amount"].toInt();
    if (event.progress().registered) return false;
    if (price > 0 && !Singleton::user().spendEventCurrency(TICKET, price)) return false;
    UserEventProgressVO::edit(event.id, [](UserEventProgressVO& progress) { progress.registered = true; });
    return true;
}

std::string PreEventDef::roundMark(const EventDef& event) {
    const int round = event.roundsModule ? event.roundsModule->currentRound() : 0;
    return "begun" + (round > 0 ? std::to_string(round) : "");
}

const rt::FieldList& PreEventDef::fields() {
    using R = PreEventDef;
    static const rt::FieldList list{{"endTime", &R::endTime},
                                    {"registration", &R::registration},
                                    {"purchase_registration", &R::purchase_registration},
                                    {"maxAmountOfKeysToHave", &R::maxAmountOfKeysToHave},
                                    {"repeatEndTimeOffset", &R::repeatEndTimeOffset}};
    return list;
}

}  // namespace game

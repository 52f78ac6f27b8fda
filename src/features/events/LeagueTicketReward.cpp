// The event currency "weekend_league_key", which registers a player for the league.
#include "features/events/EventManager.h"
#include "features/rewards/Reward.h"
#include "services/Singleton.h"
#include "services/player/User.h"

namespace game {
namespace {

constexpr std::string_view TICKET = Rewarder::REWARD_WEEKEND_LEAGUE_KEY;

int roomIn(const PreEventDef& registration) {
    return std::max(registration.maxAmountOfKeysToHave - Singleton::user().getEventCurrency(TICKET), 0);
}

int roomForTickets() {
    for (const EventDef& event : Singleton::eventManager().getInTimeEvents())
        if (event.isWeekendLeague() && event.preEvent) return roomIn(*event.preEvent);
    return 0;
}

class EventCurrencyReward : public Reward {
public:
    EventCurrencyReward(RewardDef def, std::string_view origin) : Reward(std::move(def), origin) {
        auditByName();
    }

private:
    int userValue() const override { return Singleton::user().getEventCurrency(_def.name); }
    void awardToUser() override {
        if (_def.name == TICKET) _def.amount = std::min(_def.wholeAmount(), roomForTickets());
        Singleton::user().addEventCurrency(_def.name, _def.wholeAmount());
    }
};

// True while players can register, if this player has room for another ticket.
bool canUseATicket(RewardDef& reward, rt::Milliseconds time) {
    const EventDef* league = Singleton::eventManager().getInTimeEvent(
        EventTypes::EVENT_TYPE_PLAYER_VS_PLAYER, EventTypes::EVENT_SUBTYPE_WEEKEND_LEAGUE);
    return reward.name == TICKET && league && league->enabled && !league->expired && league->preEvent &&
           double(time) < league->preEvent->endTime && roomIn(*league->preEvent) > 0;
}

std::string runningEventsAndTickets() {
    return std::to_string(Singleton::eventManager().getActiveEvents().size()) +
           std::to_string(Singleton::user().getEventCurrency(TICKET));
}

const RewardClasses::Entry ENTRY{Rewarder::REWARD_EVENT_CURRENCY, makeReward<EventCurrencyReward>};
const RewardRules::Entry RULE{Rewarder::REWARD_EVENT_CURRENCY,
                              {.holds = canUseATicket, .state = runningEventsAndTickets}};

}  // namespace
}  // namespace game

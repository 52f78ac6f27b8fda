#include "Belongings.h"

#include "data/formats/Json.h"
#include "features/events/EventManager.h"
#include "features/quests/GenericQuestManager.h"
#include "features/story/Narrative.h"
#include "features/story/seasonal/NarrativeQuestManager.h"
#include "services/device/phone/Phone.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "support/Player.h"
#include "support/Possessions.h"

namespace ways {

using namespace game;
using rt::Value;

Value belongings() {
    const User& user = Singleton::user();
    Value all = test::possessions();
    all.set("stars", 0);  // all that they buy is the next part of the home, so spending them is no loss
    all.set("hearts", test::Player::hearts());
    for (const char* currency : {"coal", "vessa_coins"})
        all.set({currency}, user.getCurrencyBalance(currency));
    all.set("tokens", Singleton::seasonalNarrativeManager().getSeasonalTokensAmount());
    all.set("account", user.connectedToFB());
    for (const EventDef& event : Singleton::eventManager().getActiveEvents()) {
        const UserEventProgressVO reached = event.progress();
        const double points = std::max(reached.getScoreForEvent(event.type), double(reached.pointsCollected));
        all.set({event.id}, reached.currentProgress + reached.keys + points);
    }
    for (const auto& quest : Singleton::questManager().questLog().activeQuests)
        all.set({"quest " + quest->id()}, 1);
    NarrativeQuestManager& cards = Singleton::seasonalNarrativeManager().questManager();
    for (const std::string_view difficulty : NarrativeQuestManager::DIFFICULTIES)
        if (const Quest* quest = cards.getQuest(difficulty)) all.set({"card " + quest->id()}, 1);

    all.set("level under way", RoundRecord::isOpen());
    all.set("unpaid", -int(Phone::instance().calls("purchase").size()));  // buying with real money is a loss
    return all;
}

std::string lossBetween(const Value& meant, const Value& has) {
    std::string text;
    for (const auto& [name, amount] : meant.members()) {
        if (has[name].toDouble() >= amount.toDouble()) continue;
        text.append(text.empty() ? "" : ", ").append(name).append(" ").append(rt::toJson(amount));
        text.append(" -> ").append(rt::toJson(has[name]));
    }
    return text;
}

}  // namespace ways

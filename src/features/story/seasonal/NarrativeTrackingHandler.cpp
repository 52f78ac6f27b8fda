#include "features/story/seasonal/NarrativeTrackingHandler.h"

#include "data/StringUtil.h"
#include "features/store/PurchaseFlowManager.h"
#include "features/story/seasonal/NarrativeQuestManager.h"
#include "features/story/seasonal/SeasonalNarrativeManager.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StoryNotifications.h"

namespace game {

using namespace NotificationType;
using rt::Value;

void NarrativeTrackingHandler::build() {
    Object::build();
    on(bus(), PurchaseFlowManager::PURCHASE_ITEM_CONFIRM,
       [this](const AbstractStoreObject& item) { onPurchase(item); });
    on(bus(), NARRATIVE_UPDATE, [this](const Value& update) { onPartBought(update); });
    on(bus(), NARRATIVE_START, [this](const Value& season) { onStoryOpened(season); });
}

void NarrativeTrackingHandler::trackCompletedQuest(const NarrativeQuestVO& quest) const {
    Singleton::trackingManager().pushGameBonus(
        Value::object({{"item_id", _manager.seasonalTokenNameId()},
                       {"source", "seasonal_narratives_quest"},
                       {"item_qty", quest.token_reward},
                       {"item_bal", _manager.getSeasonalTokensAmount() + quest.token_reward},
                       {"bundle_id", "seasonal_narratives_quest"},
                       {"seasonal_narrative_quest_type", quest.data["quest_type"]},
                       {"seasonal_narrative_quest_target", quest.data["target"]},
                       {"seasonal_narrative_quest_quantity", quest.data["quantity"]}}));
}

void NarrativeTrackingHandler::onLevelWon(int multiplier) const {
    const int tokens = _manager.getUnpaidTokens() * multiplier;
    if (tokens <= 0) return;
    Singleton::trackingManager().pushGameBonus(
        Value::object({{"bundle_id", "level_win"},
                       {"item_id", "seasonal_token"},
                       {"item_qty", tokens},
                       {"item_bal", _manager.getSeasonalTokensAmount() + tokens},
                       {"source", "seasonal_narratives_round"},
                       {"firstTryMultiplier", multiplier}}));
}

void NarrativeTrackingHandler::onPurchase(const AbstractStoreObject& item) const {
    if (item.currency_type.find(SeasonalNarrative::TOKEN_VARIANT) == std::string::npos) return;
    TrackingManager& tracking = Singleton::trackingManager();
    tracking.gamePowerUpCustomItem(
        "narrative", Value::object({{"item_id", "seasonal_token"},
                                    {"item_qty", item.price_per_unit},
                                    {"item_bal", _manager.getSeasonalTokensAmount() - item.price_per_unit}}));
    tracking.pushGameBonus(Value::object({{"bundle_id", "seasonal_narrative"},
                                          {"item_id", _manager.seasonalPrefix()},
                                          {"item_qty", 1},
                                          {"item_bal", 0}}));
}

void NarrativeTrackingHandler::onPartBought(const Value& update) const {
    if (!concernsUs(update["season"])) return;
    Singleton::trackingManager().ratingUpdate(
        task(update["ctaCost"].toInt())
            .set("tot_time", update["totTime"])
            .set("comp_rate", _manager.currentEpisode()->completePercent()));
}

void NarrativeTrackingHandler::onStoryOpened(const Value& season) const {
    if (concernsUs(season)) Singleton::trackingManager().taskStart(task(0));
}

bool NarrativeTrackingHandler::concernsUs(const Value& season) const {
    return season["seasonal"].toBool() && _manager.isCurrentSeasonalSeasonActive() &&
           _manager.currentEpisode();
}

Value NarrativeTrackingHandler::task(int price) const {
    const auto [episode, scene, part] = _manager.currentSeason()->position();
    const std::string storyIndex =
        rt::StringUtil::replace("%v0_%v1_%v2_%v3", _manager.seasonalPrefix(), episode, scene, part);
    return Value::object({{"event_id", "special_narrative"},
                          {"sub_event_id", storyIndex},
                          {"task_id", "special_narrative"},
                          {"current_narrative", storyIndex},
                          {"task_req_qty", price}});
}

}  // namespace game

#include "features/level/popups/shared/LevelRewards.h"

#include "board/definitions/LevelDef.h"
#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/level/popups/shared/StarsElement.h"
#include "features/quests/GenericQuestManager.h"
#include "features/quests/RequirementType.h"
#include "features/quests/panel/QuestLevels.h"
#include "features/rewards/FirstTryWinManager.h"
#include "features/rewards/Rewards.h"
#include "features/store/PiggyBankManager.h"
#include "features/story/Narrative.h"
#include "features/tutorial/TutorialManager.h"
#include "services/SessionFlagsVO.h"
#include "services/Singleton.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "services/player/WinMultiplier.h"

namespace game {

namespace {

class RewardLister {
public:
    RewardLister(const LevelRewards& wishes, const LevelDef& level)
        : _level(level), _stars(StarsElement::starsShownFor(wishes.attempt)),
          _beforePlay(wishes.parentPopup == GamePopupType::PREGAME),
          _isWon(wishes.parentPopup == GamePopupType::POSTGAME) {
        if (wishes.piggyBankEnabled) checkVessaSavings();
        for (RewardDef& extra : Singleton::firstTryWinManager().getExtraRewards(1))
            rewards.push_back(std::move(extra));
        if (wishes.narrativeEnabled || Singleton::narrativeManager().shouldClaimPearls()) checkNarrative();
        checkSeasonalNarrative();
        if (wishes.tutorialRewardEnabled) checkTutorial();
        checkEvents();
    }

    std::vector<RewardDef> rewards;

private:
    void add(std::string_view name, std::string_view asset, double amount) {
        rewards.push_back({.name = std::string(name), .asset = std::string(asset), .amount = amount});
    }

    // Lists no coins if the piggy bank has no room for them.
    void checkVessaSavings() {
        const FirstTryWinManager& rule = Singleton::firstTryWinManager();
        const int stars = rule.getStarsByWinAttempt(rule.getLevelAttemptFinalValue(_level.numericId));
        const int multiplier = rule.getRewardMultiplierByStars(stars);
        const PiggyBankManager& jar = Singleton::piggyBankManager();
        const double coins = _isWon ? jar.paidInBy(_level) : jar.roomFor(_level);
        if (coins != 0 && multiplier != 0) add("vessa_coins", "vessaCoins", coins / multiplier);
    }

    void checkNarrative() {
        const std::optional<RewardDef> pearls = Singleton::narrativeManager().getPearlReward(_level);
        if (!pearls || pearls->amount <= 0) return;
        // Undoes the multiplication by getPearlReward(), because the popup itself multiplies every amount.
        // Before a level, getPearlReward() still uses the multiplier of the previous attempt.
        const int reckoned = _beforePlay ? winMultiplier(_level).value_or(1) : _stars;
        rewards.push_back(rewardNamed("pearls", pearls->amount / reckoned));
    }

    // After a win, shows the tokens that were paid; during the level, those found so far.
    void checkSeasonalNarrative() {
        const SeasonalNarrativeManager& season = Singleton::seasonalNarrativeManager();
        const int tokens = _beforePlay ? 0 : _isWon ? season.getTokensToShow() : season.getTemporalTokens();
        if (season.isCurrentSeasonalSeasonActive() && (tokens > 0 || _beforePlay))
            add("narrative_tokens", "token_" + season.getSeasonalSkin(), tokens);
    }

    void checkTutorial() {
        const rt::Value tutorial = Singleton::tutorialManager().getFTUETutorial(_level.numericId);
        const bool paysStars = tutorial["useFTWStarsAsAmountForRewards"].toBool();
        if (paysStars && _stars < 2) return;
        for (const rt::Value& reward : tutorial["rewards"].elements()) {
            // The popup multiplies every amount by the attempt's stars, so a fixed amount is divided first.
            add(reward["name"].text(), reward["asset"].text(),
                paysStars ? _stars : reward["amount"].toDouble() / _stars);
        }
    }

    void checkEvents() {
        const std::string& mapFlow = Singleton::sessionFlags().minimapCurrentFlow;
        const PlayedLevel level{_level.numericId, mapFlow.empty() ? _level.source : mapFlow,
                                _beforePlay ? Singleton::user().unlockedLevelId()
                                            : RoundRecord::current().frontier()};
        for (const EventDef& event : Singleton::eventManager().getActiveEvents()) {
            if (!event.isLevelValid(level)) continue;
            const auto [icon, amount] = gainIn(event);
            const bool listed = std::ranges::count(rewards, icon, &RewardDef::name) > 0;
            if (!icon.empty() && !listed && (amount > 0 || _beforePlay)) add(icon, icon, amount);
        }
    }

    std::pair<std::string, double> gainIn(const EventDef& event) const {
        if (event.isPaidWithKeys()) return {"event2_key", 1};
        if (event.kind().stake == EventKind::Pot) {
            return {"high_roller_event_collection_icon",
                    event.pointCollector ? event.pointCollector->totalPoints : 0};
        }
        if (!event.kind().collects() || event.getQuestObject().isNothing()) return {};
        const QuestVO quest = QuestVO::from(event.getQuestObject());
        const std::string icon = GenericQuestManager::getIconTexture(quest);
        // After a win, the popup must show the score that was really gained in the contest. The popup
        // multiplies every amount by the attempt's stars, so the score is divided by them first.
        if (_isWon) return {icon, scoreGainedIn(event, quest) / _stars};
        if (_beforePlay && !QuestLevels::brings(_level, quest.quest_type, quest.target)) return {};
        if (quest.quest_type == RequirementType::QST_TYPE_STAR_COLLECTION) return {icon, 1};
        // Before a level, the quest manager still has the numbers of the previous round.
        return {icon, _beforePlay ? 0 : trackedFor(quest)};
    }

    int trackedFor(const QuestVO& quest) const {
        for (const QuestTracker& tracker : Singleton::questManager().getUpdates(_level.numericId))
            if (tracker.questType == quest.quest_type && tracker.objectType == quest.target)
                return tracker.count;
        return 0;
    }

    static double scoreGainedIn(const EventDef& event, const QuestVO& quest) {
        const UserEventProgressVO progress = UserEventProgressVO::of(quest.id);
        return event.fakePvp ? progress.pvpScore - progress.previousPvpScore
                             : progress.collectionScore - progress.previousCollectionScore;
    }

    const LevelDef& _level;
    const int _stars;
    const bool _beforePlay, _isWon;
};

}  // namespace

std::vector<RewardDef> LevelRewards::list(const LevelDef& level) const {
    if (attempt == NO_ATTEMPT) return {};
    return RewardLister(*this, level).rewards;
}

bool LevelRewards::paysAgain(const LevelDef& level) {
    const EventDef* event = Singleton::eventManager().getEvent(level.source);
    return event && event->eoc;
}

bool LevelRewards::paysThisRound(const LevelDef& level) {
    return RoundRecord::current().isNewest || paysAgain(level);
}

}  // namespace game

#include "features/level/popups/events/EventParts.h"

#include "features/events/EventClock.h"
#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/events/maps/MinimapEventLevelFlowManager.h"
#include "features/level/boosters/BoosterManager.h"
#include "features/rewards/FirstTryWinManager.h"
#include "runtime/display/Container.h"
#include "runtime/display/Image.h"
#include "services/SessionFlagsVO.h"
#include "services/assets/AssetManager.h"
#include "services/config/ThemeManager.h"
#include "services/player/RoundRecord.h"
#include "services/player/ServerTimeManager.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "services/worlds/LevelDictionary.h"
#include "ui/time/TextFieldTimerUtil.h"

namespace game::EventParts {
namespace {

bool countsTheRound(const EventDef* event) {
    const RoundRecord round = RoundRecord::current();
    return event && event->isLevelValid(round.level, round.flow());
}

bool hasAPotAtStake(const EventDef* event) {
    return countsTheRound(event) && event->pointCollector && event->pointCollector->totalPoints > 0;
}

}  // namespace

bool isBeingWalked(const EventDef& event) {
    return !Singleton::sessionFlags().minimapCurrentFlow.empty() && event.enabled &&
           !Singleton::eventManager().isEventComplete(event);
}

int nodeOf(const EventDef& event) {
    return int(event.progress().currentProgress);
}

int levelNumberOf(int levelId) {
    const EventManager& events = Singleton::eventManager();
    if (const EventDef* flow = events.flowEvent()) return nodeOf(*flow) + 1;
    const LevelDef* level = BootstrapConfig::getLevelDictionary().find(levelId);
    const EventDef* market = level ? events.getEvent(level->source) : nullptr;
    if (!market || !market->territory) return levelId;
    const std::vector<rt::Value> nodes = market->progress().territoryNodes;
    const auto node =
        std::ranges::find(nodes, levelId, [](const rt::Value& it) { return it["level"].toInt(); });
    return node == nodes.end() ? 1 : int(node - nodes.begin()) + 1;
}

int numberPlayed(int levelId) {
    const RoundRecord round = RoundRecord::current();
    return round.level == levelId && round.number > 0 ? round.number : levelNumberOf(levelId);
}

std::string prizeOfTheNode(const EventDef& event) {
    const EventGoalDef* goal = Singleton::eventManager().mapFlowOf(event).getCurrentGoalDef();
    return rt::numberToText(goal && !goal->rewards.empty() ? goal->rewards.front().amount : 0);
}

// The round being played already counts as an attempt, so this is true during the first and second try.
bool starsAreAtStake() {
    constexpr int LAST_TRY_THAT_MATTERS = 2;
    const FirstTryWinManager& firstTry = Singleton::firstTryWinManager();
    const RoundRecord round = RoundRecord::current();
    return firstTry.enabled() && round.isMainLevel && firstTry.getFirstWinAttempt(round.level) == 0 &&
           firstTry.getLevelAttempt(round.level) <= LAST_TRY_THAT_MATTERS && !hasOutlastedItsEvent();
}

bool isStillOn(const EventDef& event) {
    if (EventClock::isOver(event)) return false;
    if (event.territory)
        return event.progress().territoryRoundIndex == event.territory->roundId(event, EventClock::now());
    return !event.roundsModule || !event.roundsModule->isTimeUp();
}

bool hasOutlastedItsEvent() {
    const RoundRecord round = RoundRecord::current();
    if (round.flow().empty()) return false;
    const EventDef* event = Singleton::eventManager().getActiveEventById(round.flow());
    return !event || !isStillOn(*event);
}

bool isThisWinAtStake() {
    const EventDef* event = Singleton::eventManager().getEvent(RoundRecord::current().flow());
    if (!event || !hasOutlastedItsEvent()) return false;
    const auto countAfterAWin = event->kind().countAfterAWin;
    if (!countAfterAWin) return true;
    const double count = countAfterAWin(*event);
    const UserEventProgressVO made = event->progress();
    return std::ranges::any_of(event->getGoals(), [&](const EventGoalDef& goal) {
        return goal.amount <= count && !made.hasCompleted(goal.id);
    });
}

std::vector<std::string_view> lossesInEvents() {
    const EventManager& events = Singleton::eventManager();
    std::vector<std::string_view> losses;
    if (const EventDef* streak = events.runningStreak();
        countsTheRound(streak) && streak->progress().currentProgress > 0)
        losses.push_back("rus_streak");
    if (hasAPotAtStake(events.runningPot())) losses.push_back("rus_pot");
    if (hasAPotAtStake(events.flowEvent())) losses.push_back("rus_fireflies");
    return losses;
}

std::string costOfLeaving() {
    const RoundRecord round = RoundRecord::current();
    const bool isATry = starsAreAtStake();
    std::string lines;
    const auto add = [&lines](std::string_view key) {
        lines.append(lines.empty() ? "" : "\n").append(Singleton::textManager().getText(key));
    };
    if (round.costAHeart)
        add(isATry ? "quit_costs_heart_and_try" : "quit_costs_heart");
    else if (round.keys > 0)
        add("rus_gate");
    else if (isATry)
        add("quit_costs_try");
    if (BoosterManager::instance().preGameBoostersSpent > 0) add("quit_costs_boosters");
    for (const std::string_view loss : lossesInEvents()) add(loss);
    if (isThisWinAtStake()) add("event_team_giveup");
    return lines;
}

const EventDef::Team* teamOf(const EventDef& event, std::string_view groupId) {
    const std::size_t index =
        event.tvt ? std::size_t(event.tvt->getGroupIndex(groupId)) : event.groups.size();
    return index < event.groups.size() ? &event.groups[index] : nullptr;
}

const EventDef::Team* playersTeam(const EventDef& event) {
    return event.tvt ? teamOf(event, event.tvt->groupId) : nullptr;
}

double endOfTheRound(const EventDef& event) {
    const auto& rounds = event.roundsModule;
    return rounds ? rounds->getRoundEndTime(rounds->currentRound()) : event.endTime;
}

rt::Ref<TextFieldTimerUtil> countDownTheRound(const EventDef& event, rt::TextField& field) {
    const auto countdown =
        rt::make<TextFieldTimerUtil>(rt::Milliseconds(endOfTheRound(event)), Singleton::serverTimeManager());
    countdown->addTextField(field);
    return countdown;
}

// The spider is a seasonal picture, which is not loaded during the rest of the year.
void showSpidersInSeason(rt::Container* spidersContainer) {
    if (!spidersContainer) return;
    spidersContainer->setVisible(Singleton::themeManager().currentSeasonalName() == ThemeManager::HALLOWEEN);
    spidersContainer->setTouchable(false);
    if (!spidersContainer->visible()) return;
    auto& spider =
        spidersContainer->add<rt::Image>(Singleton::assetManager().getTexture("halloween2020_spider_right"));
    spider.alignPivot();
    spider.setSize(120, 90);
}

}  // namespace game::EventParts

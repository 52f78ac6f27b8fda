#include "features/level/round/PregameSupplier.h"

#include "board/session/GameController.h"
#include "features/events/EventManager.h"
#include "features/events/streak/GamescreenTruck.h"
#include "features/level/boosters/BoosterManager.h"
#include "features/level/boosters/ChosenBoosters.h"
#include "features/tutorial/TutorialManager.h"
#include "services/ServicesManager.h"
#include "services/SessionFlagsVO.h"
#include "services/Singleton.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/NotificationType.h"
#include "services/bus/TutorialNotifications.h"
#include "services/player/User.h"
#include "ui/boardview/BoardGeometry.h"

namespace game {
namespace {

PregameBoosters::StreakGoal readStreakGoal(const EventGoalDef& goal) {
    PregameBoosters::StreakGoal streak{goal.amount};
    for (const RewardDef& reward : goal.rewards)
        if (reward.type == User::PREGAME_BOOSTER)
            streak.rewards.push_back({rt::Name::of(reward.name), int(reward.amount)});
    return streak;
}

}  // namespace

void PregameSupplier::build() {
    Object::build();
    listenTo(_game.bus());
    on(bus(), NotificationType::TUTORIAL_COMPLETE, [this] { _game.pregameBoosters().onTutorialComplete(); });
}

void PregameSupplier::onRoundStart() {
    auto& boosters = Singleton::service<BoosterManager>();
    boosters.preGameBoostersUsed = boosters.preGameBoostersSpent = 0;
    auto& chosen = Singleton::service<ChosenBoosters>();
    for (const std::string& type : chosen.types()) _game.pregameBoosters().add({rt::Name::of(type)});
    chosen.clear();
    addWinStreakRewards();

    const TutorialManager& tutorial = Singleton::tutorialManager();
    if (tutorial.started() && tutorial.currentType() != TutorialManager::EVENT)
        _game.pregameBoosters().waitForTutorial();
}

void PregameSupplier::addWinStreakRewards() {
    const EventManager& events = Singleton::eventManager();
    const EventDef* streak = events.runningStreak();
    const EventDef* flow = events.getActiveEventById(Singleton::sessionFlags().minimapCurrentFlow);
    if (!streak || (flow && !flow->countsWinstreak)) return;

    std::vector<PregameBoosters::StreakGoal> goals;
    std::ranges::transform(streak->getGoals(), std::back_inserter(goals), readStreakGoal);
    const int wins = int(streak->progress().currentProgress);
    _game.pregameBoosters().addWinStreakRewards(goals, wins);
}

void PregameSupplier::onPregameBoosterUsed(rt::Name type) {
    Singleton::user().adjustBooster(User::PREGAME_BOOSTER, type, -1);  // no effect on an unlimited booster
    Singleton::trackingManager().gamePowerup("pregame", type);
    auto& boosters = Singleton::service<BoosterManager>();
    ++boosters.preGameBoostersUsed;
    if (!Singleton::user().infiniteBoosterIsActive(type)) ++boosters.preGameBoostersSpent;
}

void PregameSupplier::onTruckStart() {
    GamescreenTruck::instance().startTruck();
}

void PregameSupplier::onTruckRainbow(const Cell& target) {
    GamescreenTruck::instance().sendRainbow(centreOf(target, _game.board()));
}

}  // namespace game

#include "features/level/keepplaying/legacy/LostList.h"

#include "board/definitions/LevelDef.h"
#include "board/session/GameController.h"
#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/quests/GenericQuestManager.h"
#include "services/device/CrashUploader.h"
#include "services/player/User.h"
#include "services/worlds/HardLevelConfigVO.h"

namespace game {

namespace {

constexpr std::size_t MOST_ENTRIES = 6;  // does not limit the stars, the wheel and the league
constexpr float ITEM_SCALE = 1.2f;

struct LostList {
    const LevelDef& level;
    const EventManager& events = Singleton::eventManager();
    const GenericQuestManager& quests = Singleton::questManager();
    const Board& board = Singleton::gameController().board();
    std::vector<PreFailItem::Entry> entries;

    void addCapped(double amount, const std::string& icon) {
        if (entries.size() < MOST_ENTRIES) entries.push_back({int(amount), icon});
    }

    void checkQuests() {
        for (const rt::Ref<Quest>& quest : quests.getActiveQuests()) {
            if (!isCollecting(*quest)) continue;
            addTallyOf(*quest);
            if (quest->requirement()->starsTrackerCounts())
                entries.push_back({board.getStars(), quests.getIconTexture(*quest)});
        }
        for (const rt::Ref<Quest>& quest : quests.getEventQuests())
            if (isCollecting(*quest) && quest->requirement()->isLevelValid(level.numericId))
                addTallyOf(*quest);
    }

    static bool isCollecting(const Quest& quest) {
        return quest.requirement() && quest.requirement()->collects() && !quest.isComplete();
    }

    void addTallyOf(const Quest& quest) {
        for (const QuestTrackers* tallies : {&quests.matchBonusesCreated(), &quests.explodeCollectData()})
            for (const QuestTracker& tally : *tallies)
                if (quest.requirement()->trackerCounts(tally))
                    return addCapped(tally.count, quests.getIconTexture(quest));
    }

    void checkMapEvent() {
        const EventDef* flow = events.flowEvent();
        if (!flow) return;
        const double node = flow->progress().currentProgress;
        const std::vector<EventGoalDef>& goals = flow->getGoals();
        const EventKind& kind = flow->kind();
        if (kind.isForTeams() && node < double(goals.size()) && !goals[std::size_t(node)].rewards.empty())
            addCapped(goals[std::size_t(node)].rewards.front().amount, flow->badgeImage);
        if (kind.road == EventKind::Run)
            addCapped(flow->pointCollector.value().pointsAccumulated, flow->badgeImage);
        if (kind.road == EventKind::Trail && !flow->minimap.value().saveProgress)
            addCapped(node, flow->badgeImage);
    }

    void checkWinStreak() {
        const EventDef* streak = events.runningStreak();
        if (!streak) return;
        const double wins = streak->progress().currentProgress;
        for (std::size_t step = streak->getGoals().size(); step > 0; --step)
            if (wins >= streak->getGoals()[step - 1].amount)
                return addCapped(double(step), streak->badgeImage);
    }

    void checkKeyEvent() {
        const EventDef* keys = events.runningKeyEvent();
        if (keys && keys != events.flowEvent())
            addCapped(Singleton::user().getLevelStars(level.numericId, board.score(), &level),
                      keys->badgeImage);
    }

    void checkHighRollers() {
        if (const EventDef* pot = events.runningPot())
            addCapped(pot->pointCollector.value().totalPoints, pot->badgeImage);
    }

    void checkHardLevelWheel() {
        if (HardLevelConfigVO::isFirstHardTry(level.numericId))
            entries.push_back({1, "spinning_wheel_art_FTUE"});
    }
};

}  // namespace

std::vector<PreFailItem::Entry> listWhatIsLost(const LevelDef& level, std::optional<int> weekendLeagueStep) {
    LostList list{level};
    for (const auto check :
         {&LostList::checkQuests, &LostList::checkMapEvent, &LostList::checkWinStreak,
          &LostList::checkKeyEvent, &LostList::checkHighRollers, &LostList::checkHardLevelWheel}) {
        try {
            (list.*check)();
        } catch (const std::exception& error) {  // one event's faulty data must not hide the others
            Singleton::crashUploader().uploadErrorException(error.what());
        }
    }
    if (weekendLeagueStep) list.entries.push_back({*weekendLeagueStep, "vessaPreGame_Icon_WeekendLeagues"});
    return list.entries;
}

void PreFailItem::bind(rt::Binder& b) {
    b.need("amount", _amount);
    b.need("icon", _icon);
}

void PreFailItem::build() {
    UIBuilderUIElement::build();
    setScale(ITEM_SCALE);
    _amount->setText(std::to_string(_entry.amount));
    _icon->setTexture(texture(_entry.icon), rt::Image::Fit::KeepSize);
}

}  // namespace game

#include "features/level/round/OwedWin.h"

#include "features/events/EventClock.h"
#include "features/events/EventManager.h"
#include "features/events/race/RaceEventSetup.h"
#include "features/level/round/OwedBonus.h"
#include "features/level/round/RoundLedger.h"
#include "features/quests/GenericQuestManager.h"
#include "features/rewards/FirstTryWinManager.h"
#include "services/SessionFlagsVO.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"
#include "services/player/RoundRecord.h"
#include "services/player/SavedMembers.h"
#include "services/player/User.h"
#include "services/player/UserData.h"
#include "services/worlds/LevelDictionary.h"

namespace game {

using namespace UserData;

static const SavedMembers MEMBERS{"features.Misc", {{DM_OWED_WIN, Take::ThisDevice, When::Noted}}};

void fromValue(const rt::Value& value, OwedWin::Deed& deed) {
    deed = {value[0].toString(), value[1].toString(), value[2].toInt()};
}

rt::Value toValue(const OwedWin::Deed& deed) {
    return rt::Value::array({deed.objectType, deed.questType, deed.count});
}

const rt::FieldList& OwedWin::fields() {
    static const rt::FieldList list{{"level", &OwedWin::level},
                                    {"source", &OwedWin::source},
                                    {"sourceType", &OwedWin::sourceType},
                                    {"time", &OwedWin::time},
                                    {"map", &OwedWin::map},
                                    {"event", &OwedWin::event},
                                    {"movesForTheBonus", &OwedWin::movesForTheBonus},
                                    {"quests", &OwedWin::quests},
                                    {"tokens", &OwedWin::tokens},
                                    {"tokensOfTheBonus", &OwedWin::tokensOfTheBonus},
                                    {"tokenName", &OwedWin::tokenName},
                                    {"tokensSeen", &OwedWin::tokensSeen},
                                    {"countsForTheRace", &OwedWin::countsForTheRace}};
    return list;
}

void OwedWin::settle() {
    if (!RoundRecord::isWinOwed()) return;
    const auto owed = rt::readRecord<OwedWin>(Singleton::user().getFeatureData(F_MISC, DM_OWED_WIN));
    Singleton::gs().saveSoon();
    Singleton::user().setFeatureData(F_MISC, DM_OWED_WIN, nullptr);
    owed.noteItsRound();
    BootstrapConfig::getLevelDictionary().load(owed.level);
    owed.countAsOfThen();
    Singleton::eventManager().beginAnew();
}

void OwedWin::countAsOfThen() const {
    const EventClock::AsOf theWin(time.value_or(EventClock::now()));
    // A new EventManager reads the clock, so the clock had to be set to the time of the win first.
    EventManager& events = Singleton::eventManager();
    std::string& currentMap = Singleton::sessionFlags().minimapCurrentFlow;
    currentMap = map;
    events.recall(flow(), event);
    events.init(EventManager::Scenes::OnlyQueue);  // this may also load the event's level
    if (LevelDef* won = BootstrapConfig::getLevelDictionary().find(level)) book(*won);
    currentMap.clear();
    if (const EventDef* owner = events.getActiveEventById(map)) owner->checkForHardClose();
}

// If the win was saved by one of the first versions, the record of its round is missing and is added here.
void OwedWin::noteItsRound() const {
    RoundRecord::edit([this](RoundRecord& round) {
        if (round.level == level) return;
        round = {.level = level,
                 .event = map,
                 .source = source,
                 .sourceType = sourceType,
                 .isMainLevel = countsForTheRace.value_or(false),
                 .outcome = RoundRecord::Outcome::Won};
        if (round.event.empty()) round.place = round.level;
        round.isNewest = round.flow().empty() && Singleton::user().savedUnlockedLevelId() == round.place + 1;
    });
}

void OwedWin::book(LevelDef& won) const {
    won.source = source;  // as if an event had started the level
    won.sourceType = sourceType;

    const int found = std::max(tokens + tokensOfTheBonus, tokensSeen.value_or(0));
    OwedBonus{.level = level,
              .mapLevel = level,
              .score = Singleton::user().getLevelScore(level),
              .moves = movesForTheBonus,
              .tokens = found * Singleton::firstTryWinManager().getRewardMultiplier(level),
              .tokenName = tokenName}
        .pay();

    QuestTrackers made;
    for (const Deed& deed : quests) made.emplace_back(level, deed.objectType, deed.questType, deed.count);
    Singleton::questManager().countLate(std::move(made));
    RoundLedger::payForWin(won, flow());
    if (countsForTheRace.value_or(false)) RaceEventSetup().onLevelWin();
    won.source.clear();
    won.sourceType = {};
}

}  // namespace game

#include "features/events/EventModules.h"

namespace game {

const rt::FieldList& EventMiniMapDef::fields() {
    using R = EventMiniMapDef;
    static const rt::FieldList list{{"goals", &R::goals},
                                    {"dispLayout", &R::dispLayout},
                                    {"currency", &R::currency},
                                    {"saveProgress", &R::saveProgress},
                                    {"hardLevels", &R::hardLevels}};
    return list;
}

const rt::FieldList& EventWinStreakDef::fields() {
    using R = EventWinStreakDef;
    static const rt::FieldList list{{"goals", &R::goals}, {"rewardPoolID", &R::rewardPoolID}};
    return list;
}

const rt::FieldList& EventTerritoryDef::fields() {
    using R = EventTerritoryDef;
    static const rt::FieldList list{{"goals", &R::goals}};
    return list;
}

const rt::FieldList& EventLogInDef::fields() {
    using R = EventLogInDef;
    static const rt::FieldList list{{"goals", &R::goals}};
    return list;
}

const rt::FieldList& EventEocDef::fields() {
    using R = EventEocDef;
    static const rt::FieldList list{{"goals", &R::goals}};
    return list;
}

const rt::FieldList& EventFakePvpDef::fields() {
    using R = EventFakePvpDef;
    static const rt::FieldList list{
        {"scoreGoals", &R::scoreGoals}, {"quest", &R::quest}, {"showPvpLevel", &R::showPvpLevel}};
    return list;
}

const rt::FieldList& EventPointCollectorDef::fields() {
    using R = EventPointCollectorDef;
    static const rt::FieldList list{{"pointsMinCap", &R::pointsMinCap},
                                    {"pointsMaxCap", &R::pointsMaxCap},
                                    {"pointsMultiplier", &R::pointsMultiplier},
                                    {"totalPoints", &R::totalPoints},
                                    {"pointsAccumulated", &R::pointsAccumulated}};
    return list;
}

const rt::FieldList& EventPvpModule::fields() {
    using R = EventPvpModule;
    static const rt::FieldList list{{"milestoneRewards", &R::milestoneRewards},
                                    {"weekendLeagueDisqualified", &R::weekendLeagueDisqualified}};
    return list;
}

const rt::FieldList& EventLeaderboardModule::fields() {
    using R = EventLeaderboardModule;
    static const rt::FieldList list{{"milestoneRewards", &R::milestoneRewards}};
    return list;
}

const rt::FieldList& EventCollectionModule::fields() {
    using R = EventCollectionModule;
    static const rt::FieldList list{{"quest", &R::quest}, {"pointSystem", &R::pointSystem}};
    return list;
}

const rt::FieldList& PreEventDef::fields() {
    using R = PreEventDef;
    static const rt::FieldList list{{"endTime", &R::endTime},
                                    {"maxAmountOfKeysToHave", &R::maxAmountOfKeysToHave}};
    return list;
}

const rt::FieldList& PlainEventModule::fields() {
    static const rt::FieldList list(std::initializer_list<rt::Field>{});
    return list;
}

}  // namespace game

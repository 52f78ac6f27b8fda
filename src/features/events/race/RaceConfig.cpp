#include "features/events/race/RaceConfig.h"

namespace game {

using rt::FieldList;

Config<RaceEventConfigVO> RaceEventConfigVO::get() {
    return BootstrapConfig::getConfig<RaceEventConfigVO>(ConfigsNames::RACE_EVENT_CONFIG);
}

Config<RaceEventLiveConfigVO> RaceEventLiveConfigVO::get() {
    return BootstrapConfig::getConfig<RaceEventLiveConfigVO>(ConfigsNames::RACE_EVENT_LIVE_CONFIG);
}

Config<RaceEventBotsConfigVO> RaceEventBotsConfigVO::get() {
    return BootstrapConfig::getConfig<RaceEventBotsConfigVO>(ConfigsNames::RACE_EVENT_BOTS_CONFIG);
}

Config<RaceEventProgressionStrategyVO> raceStrategies() {
    return BootstrapConfig::getConfig<RaceEventProgressionStrategyVO>(
        ConfigsNames::RACE_EVENT_PROGRESSION_STRATEGY_CONFIG);
}

Config<RaceEventRewardsConfigVO> RaceEventRewardsConfigVO::get() {
    return BootstrapConfig::getConfig<RaceEventRewardsConfigVO>(ConfigsNames::RACE_EVENT_REWARDS_CONFIG);
}

void RaceEventLiveConfigVO::endInstanceAt(int id, double time) {
    edit([id, time](std::vector<RaceEventInstanceVO>& instances) {
        for (RaceEventInstanceVO& instance : instances)
            if (instance.id == id) instance.endTime = time;
    });
}

void RaceEventLiveConfigVO::edit(const std::function<void(std::vector<RaceEventInstanceVO>&)>& change) {
    RaceEventLiveConfigVO changed = *get();
    change(changed.instances);
    Singleton::bootstrapConfig().loadCustomVO<RaceEventLiveConfigVO>(rt::writeRecord(changed),
                                                                     ConfigsNames::RACE_EVENT_LIVE_CONFIG);
}

const FieldList& RaceEventConfigVO::Layouts::fields() {
    static const FieldList list{{"mainPopup", &Layouts::mainPopup},
                                {"startRacePopup", &Layouts::startRacePopup},
                                {"introPopup", &Layouts::introPopup},
                                {"eventFinishedPopup", &Layouts::eventFinishedPopup},
                                {"podiumPopup", &Layouts::podiumPopup}};
    return list;
}

const FieldList& RaceEventConfigVO::AnimParams::fields() {
    static const FieldList list{{"playerAnimProgressDuration", &AnimParams::playerAnimProgressDuration},
                                {"botAnimProgressDuration", &AnimParams::botAnimProgressDuration},
                                {"delayedCallsDuration", &AnimParams::delayedCallsDuration}};
    return list;
}

const FieldList& RaceEventConfigVO::fields() {
    using C = RaceEventConfigVO;
    static const FieldList list{{"enabled", &C::enabled},
                                {"assets", &C::assets},
                                {"dlcAssets", &C::dlcAssets},
                                {"layouts", &C::layouts},
                                {"avatars", &C::avatars},
                                {"hiddenAvatarAsset", &C::hiddenAvatarAsset},
                                {"startPopupChance", &C::startPopupChance},
                                {"animParams", &C::animParams},
                                {"maxOvertime", &C::maxOvertime},
                                {"startRaceImprovements", &C::startRaceImprovements}};
    return list;
}

const FieldList& RaceEventInstanceVO::fields() {
    using I = RaceEventInstanceVO;
    static const FieldList list{{"id", &I::id},
                                {"startTime", &I::startTime},
                                {"endTime", &I::endTime},
                                {"minLevel", &I::minLevel},
                                {"amountOfLevels", &I::amountOfLevels}};
    return list;
}

const FieldList& RaceEventLiveConfigVO::fields() {
    static const FieldList list{{"instances", &RaceEventLiveConfigVO::instances}};
    return list;
}

const FieldList& RaceEventStreakModifierVO::fields() {
    using M = RaceEventStreakModifierVO;
    static const FieldList list{
        {"minStreak", &M::minStreak}, {"maxStreak", &M::maxStreak}, {"modifier", &M::modifier}};
    return list;
}

const FieldList& RaceEventBotRangeVO::Bot::fields() {
    static const FieldList list{{"duration", &Bot::duration},
                                {"randomnessRadius", &Bot::randomnessRadius},
                                {"progressStrategy", &Bot::progressStrategy}};
    return list;
}

const FieldList& RaceEventBotRangeVO::fields() {
    using R = RaceEventBotRangeVO;
    static const FieldList list{{"minLevel", &R::minLevel},
                                {"maxLevel", &R::maxLevel},
                                {"streakModifiers", &R::streakModifiers},
                                {"bots", &R::bots}};
    return list;
}

const FieldList& RaceEventBotsConfigVO::fields() {
    static const FieldList list{{"botRanges", &RaceEventBotsConfigVO::botRanges}};
    return list;
}

const FieldList& RaceEventStreakRewardsVO::fields() {
    using R = RaceEventStreakRewardsVO;
    static const FieldList list{
        {"minStreak", &R::minStreak}, {"maxStreak", &R::maxStreak}, {"byPositions", &R::byPositions}};
    return list;
}

const FieldList& RaceEventRewardsConfigVO::fields() {
    static const FieldList list{{"rewards", &RaceEventRewardsConfigVO::rewards}};
    return list;
}

}  // namespace game

#include "features/events/race/TimeBotCreator.h"

namespace game {

RaceEventRandomAvatarSelector::RaceEventRandomAvatarSelector(std::vector<std::string> avatars,
                                                             RaceEventPersistence& race, rt::Random& random)
    : _free(std::move(avatars)), _random(random) {
    if (race.getPlayerAvatar().empty()) race.setPlayerAvatar(getAvatar());
    std::erase(_free, race.getPlayerAvatar());
}

std::string RaceEventRandomAvatarSelector::getAvatar() {
    if (_free.empty()) return {};
    const auto drawn = _free.begin() + _random.below(int(_free.size()));
    const std::string avatar = *drawn;
    _free.erase(drawn);
    return avatar;
}

std::vector<RaceBotVO> TimeBotCreator::getBots() const {
    const RaceEventBotRangeVO* range = rangeOfThePlayer();
    if (!range) return {};
    std::vector<RaceBotVO> bots;
    for (const RaceEventBotRangeVO::Bot& bot : range->bots) bots.push_back(makeBot(bot, modifierOf(*range)));
    _random.shuffle(bots);
    return bots;
}

const RaceEventBotRangeVO* TimeBotCreator::rangeOfThePlayer() const {
    const int level = _level.getUserCurrentLevel(), top = _level.getMaxLevelAvailable();
    for (const RaceEventBotRangeVO& range : _bots.botRanges)
        if ((range.minLevel == -1 ? top : range.minLevel) <= level &&
            (range.maxLevel == -1 || level <= range.maxLevel))
            return &range;
    return _bots.botRanges.empty() ? nullptr : &_bots.botRanges.front();
}

int TimeBotCreator::modifierOf(const RaceEventBotRangeVO& range) const {
    const int tier = _race.getUserDifficultyModifier();
    for (const RaceEventStreakModifierVO& entry : range.streakModifiers)
        if (entry.minStreak <= tier && tier <= entry.maxStreak) return entry.modifier;
    return range.streakModifiers.empty() ? 0 : range.streakModifiers.front().modifier;
}

RaceBotVO TimeBotCreator::makeBot(const RaceEventBotRangeVO::Bot& bot, int modifier) const {
    const double duration =
        bot.duration + _random.between(-bot.randomnessRadius, bot.randomnessRadius) + modifier;
    std::string strategy = bot.progressStrategy;
    if (strategy == STRATEGY_RANDOM) {
        const std::vector<std::string> names = BotProgressionStrategyFactory(_strategies).namesForRandom();
        strategy = names.empty() ? "" : _random.pick(names);
    }
    return {.duration = int(std::clamp(duration, LEAST_DURATION, double(INT_MAX))),
            .avatar = _avatars.getAvatar(),
            .strategy = strategy};
}

}  // namespace game

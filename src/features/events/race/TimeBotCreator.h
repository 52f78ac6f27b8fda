// The player's rivals in a race
//
// The player's level decides which range of bots is used. The difficulty tier makes them all faster or
// slower. The bots stay the same for the whole round.
#pragma once
#include "data/Random.h"
#include "features/events/race/RaceRound.h"

namespace game {

// Draws a different avatar for each bot, and also one for the player if they have none.
class RaceEventRandomAvatarSelector {
public:
    RaceEventRandomAvatarSelector(std::vector<std::string> avatars, RaceEventPersistence&, rt::Random&);
    std::string getAvatar();  // empty if none is left

private:
    std::vector<std::string> _free;
    rt::Random& _random;
};

class TimeBotCreator : public IBotCreator {
public:
    static constexpr std::string_view STRATEGY_RANDOM = "random";
    static constexpr double LEAST_DURATION = 60'000;

    TimeBotCreator(const RaceEventBotsConfigVO& bots, const RaceEventProgressionStrategyVO& strategies,
                   const RaceEventPersistence& race, RaceEventRandomAvatarSelector& avatars,
                   rt::Random& random, const IUserLevelProvider& level = USER_LEVEL)
        : _bots(bots), _strategies(strategies), _race(race), _avatars(avatars), _random(random),
          _level(level) {}
    std::vector<RaceBotVO> getBots() const override;

private:
    const RaceEventBotRangeVO* rangeOfThePlayer() const;
    int modifierOf(const RaceEventBotRangeVO&) const;
    RaceBotVO makeBot(const RaceEventBotRangeVO::Bot&, int modifier) const;

    const RaceEventBotsConfigVO& _bots;
    const RaceEventProgressionStrategyVO& _strategies;
    const RaceEventPersistence& _race;
    RaceEventRandomAvatarSelector& _avatars;
    rt::Random& _random;
    const IUserLevelProvider& _level;
};

}  // namespace game

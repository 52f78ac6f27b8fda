#include "features/story/seasonal/NarrativeSeasonalTokenManager.h"

#include "services/bus/BoardNotifications.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StartGameDef.h"
#include "services/bus/StoryNotifications.h"
#include "services/player/User.h"

namespace game {

using namespace NotificationType;

void NarrativeSeasonalTokenManager::injectDependencies(ServicesManager&) {
    on(bus(), MATCH_TOKEN, [this](int collected) {
        if (collected == 0) return;
        temporalTokensAmount += collected;
        bus().send(SEASONAL_TEMPORAL_TOKENS_UPDATED);
    });
    on(bus(), START_GAME, [this] {
        temporalTokensAmount = _paid = 0;
        setNarrativeConfig();
    });
    setNarrativeConfig();
}

bool NarrativeSeasonalTokenManager::validateIfCanSpawnToken(rt::Name objectType, double share) const {
    const int most = _settings.maxAmountOfTokensPerLevel;
    return _settings.seasonalTokenEnabled && std::ranges::count(_settings.seasonalTokenObjects, objectType) &&
           share < _settings.percentageOfTokensInBoard && (most == -1 || temporalTokensAmount < most);
}

void NarrativeSeasonalTokenManager::claimTemporalTokens(int multiplier, std::string_view currency) {
    const int due = unpaid();
    if (_paid == 0) tokensToShow = 0;  // forgets the tokens of an earlier level
    _paid += due;
    tokensToShow += due;
    if (due > 0) addTokensToUser(due * multiplier, currency);
}

void NarrativeSeasonalTokenManager::addTokensToUser(int amount, std::string_view currency) {
    Singleton::user().addCurrency(amount, currency, User::Source::Earned, SeasonalNarrative::TOKEN_VARIANT);
    bus().send(SEASONAL_TOKENS_UPDATED);
}

}  // namespace game

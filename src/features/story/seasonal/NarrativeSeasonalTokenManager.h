#pragma once
#include "features/story/model/NarrativeConfigVO.h"

namespace game {

// Counts the tokens that a level's pieces give up. They are the player's only once the level is won, and the
// celebration may still bring more.
class NarrativeSeasonalTokenManager : public IService {
public:
    static constexpr rt::Name NAME = "NarrativeSeasonalTokenManager";

    void injectDependencies(ServicesManager&) override;
    void setNarrativeConfig() { _settings = NarrativeSettings::get(); }  // also at the start of each level
    const NarrativeSettings& getNarrativeConfig() const { return _settings; }
    std::span<const rt::Name> getSeasonalTokenObjects() const { return _settings.seasonalTokenObjects; }

    // `share`: of the pieces on the board that could carry a token, those that do.
    bool validateIfCanSpawnToken(rt::Name objectType, double share) const;
    int unpaid() const { return temporalTokensAmount - _paid; }
    void claimTemporalTokens(int multiplier, std::string_view currency);
    void addTokensToUser(int amount, std::string_view currency);
    void resetTokensToShow() { tokensToShow = 0; }

    int temporalTokensAmount = 0;
    int tokensToShow = 0;  // of the level that was won last, before the multiplier

private:
    NarrativeSettings _settings;
    int _paid = 0;  // how many of this level's are paid already
};

}  // namespace game

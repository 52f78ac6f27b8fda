#pragma once
#include "features/story/model/NarrativeConfigVO.h"

namespace game {

// Counts the tokens that the pieces of a level give. The player gets them only when the level is won, and the
// celebration may still add more.
class NarrativeSeasonalTokenManager : public IService {
public:
    static constexpr rt::Name NAME = "NarrativeSeasonalTokenManager";

    void injectDependencies(ServicesManager&) override;
    void setNarrativeConfig() { _settings = NarrativeSettings::get(); }  // called for each level
    const NarrativeSettings& getNarrativeConfig() const { return _settings; }
    std::span<const rt::Name> getSeasonalTokenObjects() const { return _settings.seasonalTokenObjects; }

    // `share`: among the pieces that can carry a token, the fraction that already have one (0 to 1).
    bool validateIfCanSpawnToken(rt::Name objectType, double share) const;
    int unpaid() const { return temporalTokensAmount - _paid; }
    void claimTemporalTokens(int multiplier, std::string_view currency);
    void addTokensToUser(int amount, std::string_view currency);
    void resetTokensToShow() { tokensToShow = 0; }

    int temporalTokensAmount = 0;
    int tokensToShow = 0;  // from the last level that was won, before the multiplier

private:
    NarrativeSettings _settings;
    int _paid = 0;  // the part of this level's tokens that is already paid
};

}  // namespace game

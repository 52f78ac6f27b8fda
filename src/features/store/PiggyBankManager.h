#pragma once
#include "features/rewards/RewardDef.h"
#include "services/config/BootstrapConfig.h"

namespace game {

struct LevelDef;

// "PiggyBankConfig": the rules of Vessa's savings jar.
struct GenericPiggyBankConfig {
    static Config<GenericPiggyBankConfig> get();

    std::string currencyType;  // also the key of the jar's data in the player's state
    int maxAmount = 0;
    int shakeEffectWhenFullEverySeconds = 0;
    int maxCoinsAnimationEffect = 0;  // the most coins that fly into the badge
    double purchasePercentage = 0;    // the jar can be bought once it holds this share of maxAmount
    std::vector<int> scorePerStar;    // coins for each star of a normal, a hard and a super hard level

    static const rt::FieldList& fields();
};

// Vessa's savings jar: wins fill it, and a campaign sells its contents for real money.
class PiggyBankManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "PiggyBankManager";

    bool enabled() const;
    bool vessaDLCAvailable() const;

    int currentScore() const;
    int totalScore() const { return GenericPiggyBankConfig::get()->maxAmount; }
    bool isFull() const { return currentScore() >= totalScore(); }
    bool canPurchase() const;

    int getScoreByLevel(const LevelDef&) const;  // what a win of the level pays in now
    int roomFor(const LevelDef&) const;          // the part of that score that still fits into the jar
    int paidInBy(const LevelDef&) const;         // what the last win of the level paid in
    void onLevelWin(const LevelDef&);
    void onWinGrown(const LevelDef&);  // pays for stars that the level has gained since onLevelWin
    bool hasPaidFor(const LevelDef&) const;
    // If the prize is coins for the jar, reduces them to what still fits. Returns false if none do.
    bool canBeRewarded(RewardDef&) const;

    // ---- for the badge: the score that it showed last, and what must still fly into it ----
    int lastScore() const;
    void setLastScore() { setLastAmount(currentScore()); }
    int getPendingRewardsAmount() const;
    void clearPendingRewardsAmount();
    bool animationStart() const;
    void setAnimationStart(bool);
    void reset();

private:
    int room() const { return std::max(totalScore() - currentScore(), 0); }
    int starsOf(const LevelDef&) const;
    static void setLastAmount(int);
};

}  // namespace game

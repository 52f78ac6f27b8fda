#pragma once
#include "features/story/NarrativeManager.h"

namespace game {

class BaseUIBuilderPopup;

class NarrativeQuestManager;
class NarrativeSeasonalTokenManager;
class NarrativeTrackingHandler;
struct NarrativeQuestVO;

// Runs the seasons that are open only for some days; NarrativeManager runs the regular ones. If a season
// opens again later, its progress and tokens are still there, and its last prize is not paid twice.
class SeasonalNarrativeManager : public NarrativeManager {
public:
    static constexpr rt::Name NAME = "SeasonalNarrativeManager";
    using Seasonals = std::vector<SeasonalRef>;
    enum class Completed { Included, LeftOut };

    void injectDependencies(ServicesManager&) override;

    // ---- which season is on ----
    const Seasonals& seasonalSeasons() const;
    SeasonalRef currentSeasonalSeason() const;  // null between seasons
    SeasonRef currentSeason() const override { return currentSeasonalSeason(); }
    SeasonalRef nextSeasonalSeason() const;
    std::string currentSeasonPrefix;  // if set, this season is the current one, even if it is not active
    std::string seasonalPrefix() const;
    std::string getSeasonalSkin() const;

    bool isSeasonalSeasonActive(const SeasonalNarrative&) const;
    bool isCurrentSeasonalSeasonActive() const;  // false once its last prize is taken
    bool isCurrentSeasonalSeasonActiveAndLoaded() const;
    bool areAssetsLoaded(const SeasonalNarrative&) const;  // loads missing ones at once; false if that fails
    bool isDLCDownloaded(const SeasonalNarrative&) const;
    Seasons getActiveSeasons() const override;
    Seasonals getAvailableSeasonalNarratives(Completed = Completed::Included) const;
    bool hasAnySeasonalAvailable(Completed completed = Completed::Included) const {
        return !getAvailableSeasonalNarratives(completed).empty();
    }

    void save() override;
    void load() override;
    NarrativePersistence& narrativePersistence() const override;

    // ---- the season's introduction ----
    bool isFTUEShown() const;
    void setFTUEShown();
    void introduceQuests();  // called when the player sees the quests; has an effect only in the first season
    // The popup for the player's arrival at home. Null if no season is active, or all of it has been read.
    rt::Ref<BaseUIBuilderPopup> introPopup() const;
    bool isToBeIntroduced() const { return hasNews() && !isFTUEShown(); }

    // ---- tokens ----
    std::string seasonalTokenNameId() const;
    int getSeasonalTokensAmount() const;
    std::span<const rt::Name> getTokenObjects() const;
    bool validateIfCanSpawnToken(rt::Name objectType, double percentageOfTokens) const;
    int getTemporalTokens() const;  // found so far in the current level
    int getUnpaidTokens() const;    // found in this level, but not paid yet
    int getTokensToShow() const;    // from the last level that was won
    void resetTokensToShow();
    void claimTokens(int amount);
    void claimTemporalTokens(int multiplier);
    void payForTheWin(int multiplier);  // pays the unpaid tokens, in the same save as the other prizes
    void payLateTokens(int amount, std::string_view currency);  // works after the season's end too
    bool canContinueStory() const;

    // ---- prizes and quests ----
    bool finalRewardsClaimed() const;
    static std::string finalClaimOf(const SeasonalNarrative&);
    Rewards awardSeasonFinalRewards(const SeasonalNarrative&);  // empty if they have been paid already
    void settleEndedSeasons();  // pays prizes that a reader has reached but not taken
    NarrativeQuestManager& questManager() const;
    bool hasUnclaimedQuest() const;
    bool claimQuest(std::string_view difficulty);  // pays and pauses the quest; false if it is not complete
    void trackCompletedQuest(const NarrativeQuestVO&);

private:
    bool hasNews() const;
    void createPersistence() override {}
    void initListeners() override;
    void restoreSeasonalSeasons() const;
    rt::Value savedRecords() const;

    mutable SeasonShelf<SeasonalNarrative> _seasonalShelf;
    mutable bool _downloaded = false;
    NarrativeSeasonalTokenManager* _tokens = nullptr;
    std::string _currencyOfTheWin;  // kept because the season may end during the celebration
    rt::Ref<NarrativeQuestManager> _questManager;
    rt::Ref<NarrativeTrackingHandler> _tracking;
};

}  // namespace game

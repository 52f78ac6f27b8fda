#pragma once
#include "features/story/NarrativeManager.h"

namespace game {

class BaseUIBuilderPopup;

class NarrativeQuestManager;
class NarrativeSeasonalTokenManager;
class NarrativeTrackingHandler;
struct NarrativeQuestVO;

// Runs the seasons that are open for some days only, beside the manager of the regular ones. A season's
// window may come again; its progress, its tokens and the mark of its last prize stay.
class SeasonalNarrativeManager : public NarrativeManager {
public:
    static constexpr rt::Name NAME = "SeasonalNarrativeManager";
    using Seasonals = std::vector<SeasonalRef>;
    enum class Completed { Included, LeftOut };

    void injectDependencies(ServicesManager&) override;

    // ---- which season is on ----
    const Seasonals& seasonalSeasons() const;
    SeasonalRef currentSeasonalSeason() const;  // none between seasons
    SeasonRef currentSeason() const override { return currentSeasonalSeason(); }
    SeasonalRef nextSeasonalSeason() const;
    std::string currentSeasonPrefix;  // if set, that season is the current one, active or not
    std::string seasonalPrefix() const;
    std::string getSeasonalSkin() const;

    bool isSeasonalSeasonActive(const SeasonalNarrative&) const;
    bool isCurrentSeasonalSeasonActive() const;  // and its last prize is still to be had
    bool isCurrentSeasonalSeasonActiveAndLoaded() const;
    bool areAssetsLoaded(const SeasonalNarrative&) const;  // loads them if they are not
    bool isDLCDownloaded(const SeasonalNarrative&) const;
    Seasons getActiveSeasons() const override;
    Seasonals getAvailableSeasonalNarratives(Completed = Completed::Included) const;
    bool hasAnySeasonalAvailable(Completed completed = Completed::Included) const {
        return !getAvailableSeasonalNarratives(completed).empty();
    }

    void save() override;
    void load() override;
    NarrativePersistence& narrativePersistence() const override;

    // ---- its introduction ----
    bool isFTUEShown() const;
    void setFTUEShown();
    void introduceQuests();  // when the player sees the quests; does something only in the first season
    rt::Ref<BaseUIBuilderPopup> introPopup() const;  // for the arrival at home; null without news
    bool isToBeIntroduced() const { return hasNews() && !isFTUEShown(); }

    // ---- tokens ----
    std::string seasonalTokenNameId() const;
    int getSeasonalTokensAmount() const;
    std::span<const rt::Name> getTokenObjects() const;
    bool validateIfCanSpawnToken(rt::Name objectType, double percentageOfTokens) const;
    int getTemporalTokens() const;  // found so far in the level that is played
    int getUnpaidTokens() const;    // the part of them that is still to be paid
    int getTokensToShow() const;    // of the level that was won last
    void resetTokensToShow();
    void claimTokens(int amount);
    void claimTemporalTokens(int multiplier);
    void payForTheWin(int multiplier);  // what it has not paid yet, in the same save as the other prizes
    void payLateTokens(int amount, std::string_view currency);  // also of a season that is over
    bool canContinueStory() const;

    // ---- prizes and quests ----
    bool finalRewardsClaimed() const;
    static std::string finalClaimOf(const SeasonalNarrative&);
    Rewards awardSeasonFinalRewards(const SeasonalNarrative&);  // none if they have been paid already
    void settleEndedSeasons();  // pays the prizes that a reader has reached but not taken
    NarrativeQuestManager& questManager() const;
    bool hasUnclaimedQuest() const;
    bool claimQuest(std::string_view difficulty);  // pays its tokens and lets it rest; false if none is due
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
    std::string _currencyOfTheWin;  // the season may end during its celebration
    rt::Ref<NarrativeQuestManager> _questManager;
    rt::Ref<NarrativeTrackingHandler> _tracking;
};

}  // namespace game

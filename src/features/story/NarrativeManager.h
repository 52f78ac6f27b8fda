#pragma once
#include "features/story/model/NarrativeConfigVO.h"
#include "features/story/model/SeasonShelf.h"

namespace game {

class NarrativeFTUE;
class NarrativePersistence;
struct LevelDef;

// Keeps the reader's place in the regular seasons, pays pearls for won levels and prizes for episodes.
class NarrativeManager : public IService {
public:
    static constexpr rt::Name NAME = "NarrativeManager";
    static constexpr std::string_view STATE_BLOCKED = "blocked", STATE_IN_PROGRESS = "inProgress",
                                      STATE_COMPLETE = "completed";
    static constexpr std::string_view PEARLS = "pearls";
    using Seasons = std::vector<SeasonRef>;

    void injectDependencies(ServicesManager&) override;

    bool switchedOn() const { return NarrativeSettings::get().enabled; }
    bool enabled() const;         // the story is switched on, reached by the player, and downloaded
    void noteNewContentAsSeen();  // called by the notice of new content, and by the story player
    bool hasNewContent() const;
    bool shouldShowFTUE() const;
    bool shouldForceVignettes() const;

    // ---- seasons ----
    const Seasons& seasons() const;  // the regular seasons, in the document's order
    SeasonRef getSeason(int id) const;
    virtual Seasons getActiveSeasons() const;
    static std::string_view getNarrativeSeasonState(const NarrativeSeason&,
                                                    const NarrativeSeason* previous = nullptr);

    int currentSeasonId() const { return _currentSeasonId; }
    void setCurrentSeasonId(int id);  // ignores a season that is not enabled
    int lastSeasonId() const { return _lastSeasonId; }
    SeasonRef lastSeason() const { return getSeason(_lastSeasonId); }
    virtual SeasonRef currentSeason() const;
    const NarrativeEpisode* currentEpisode() const;
    const NarrativeScene* currentScene() const;
    const NarrativePart* currentPart() const;

    virtual void save();
    virtual void load();  // never moves the reader back
    virtual NarrativePersistence& narrativePersistence() const;

    // ---- prizes ----
    bool giveRewardsFromFirstLevel() const { return NarrativeSettings::get().giveRewardsFromFirstLevel; }
    bool shouldClaimPearls() const;
    std::optional<RewardDef> getPearlReward(const LevelDef&) const;
    void onLevelWin(const LevelDef&);

    // Call it at an episode's end. Pays the episode's prize and saves, unless the prize was already paid.
    Rewards awardEpisodeRewards(NarrativeSeason&);
    bool rewardsClaimed() const;
    void setRewardsClaimed(bool);

    bool shouldShowRewardPopup = false;  // pearls were paid that the player has not seen
    // Whether a season's cover may start the story player without a tap on the play button. False once the
    // reader has closed the story player, until they tap a play button again.
    bool resumeNarrative = true;

protected:
    virtual void createPersistence();
    virtual void initListeners();
    void reloadAfterRecovery();

    static rt::Value saved(std::string_view member);
    static void store(std::string_view member, rt::Value);
    // Returns `records`, updated with the progress of these seasons.
    rt::Value generateSeasonData(rt::Value records, const Seasons&) const;
    static void setSeasonData(NarrativeSeason&, const rt::Value& record);

private:
    void restoreSeasons() const;
    void topUpPearls();

    mutable SeasonShelf<NarrativeSeason> _shelf;
    int _currentSeasonId = 0, _lastSeasonId = 0;
    rt::Ref<NarrativeFTUE> _ftue;
    rt::Ref<NarrativePersistence> _persistence;
};

}  // namespace game

// The heist: a cellar of vaults, and a trap behind one of the doors
//
// The manager lets a player in, for a bag, or about once a day for free, and keeps the floor and the loot.
// `rewardSystem` (doors/) decides what a door holds, from the pools of the season's floors (HeistEvents).
// `heistStateManager` (run/) is the run itself, with its doors, its trap and its end. None of them draws
// anything, so tests can run a thousand heists in a moment; the popups show what was decided.
//
// The loot of a won run is paid when the player leaves the popup at its end. Until then it is saved with the
// run, and survives a restart.
#pragma once
#include "features/heist/HeistConfigVO.h"
#include "features/heist/HeistEvents.h"
#include "features/heist/run/HeistSpecialMoments.h"
#include "features/heist/run/HeistStateManager.h"
#include "services/ServicesManager.h"

namespace game {

class IRewardSystem;
class SceneLease;

class HeistManager : public IService {
public:
    static constexpr rt::Name NAME = "HeistManager";
    static constexpr std::string_view HEIST_SEASON_SUFFIX = "heist_", HEIST_HINTS = "hints";
    static constexpr std::string_view HEIST_FIRST_TIME_TOOLTIP = "firstTime", HEIST_INTRO_TOOLTIP = "intro",
                                      HEIST_GOLDEN_TOOLTIP = "golden", HEIST_JACKPOT_TOOLTIP = "jackpot",
                                      HEIST_NEAR_GOLDEN_TOOLTIP = "nearGolden",
                                      HEIST_NEAR_JACKPOT_TOOLTIP = "nearJackpot",
                                      HEIST_BETTER_REWARDS_TOOLTIP = "betterRewards";
    using Text = std::string_view;

    void injectDependencies(ServicesManager&) override;

    bool isHeistActive() const;
    bool isNew() const;            // true until the player has seen the rules or played a run
    void introduce() const;        // queues the rules, then the entrance
    void showEntrance() const;     // the rules for a new player, the cover of a new season, or the entrance
    void showSeasonCover() const;  // only if the player is still at home; see promotions/PopupFlowEvents.cpp
    Config<HeistConfigVO> heistConfigVO() const { return HeistConfigVO::get(); }
    HeistStateManager& heistStateManager() const { return *_run; }
    HeistEvents& heistEvents() const { return *_events; }
    HeistSpecialMoments& specialMoments() const { return *_specialMoments; }
    IRewardSystem& rewardSystem() const;

    // ---- the free run ----
    rt::Milliseconds freeHeistTime() const;  // of the next free run, since 1970
    double freeHeistTimeLeft() const;        // seconds; 0 or less: available now
    bool isFreeEquipmentAvailable() const { return freeHeistTimeLeft() <= 0; }

    // ---- a run ----
    // False: the player has neither bags nor a free run. A run that is still open continues, at no cost.
    [[nodiscard]] bool startHeist();
    void finishHeist(bool lose);  // called by HeistStateManager; keeps the bounty
    void settleWonRun();          // ends an interrupted run as won; its loot is then owed
    bool hasSavedRun() const { return _run->isOpen(); }
    bool isWinPopupOwed() const { return _run->heistPersistable().shouldShowWinPopup(); }
    void winPopupShouldBeShown(bool owed) { _run->heistPersistable().setShouldShowWinPopup(owed); }
    bool lostLastVault() const;
    int previousHeistLostInVault() const;

    bool autoPlay = false;            // set by a button; ends at a golden vault, the trap or the run's end
    double animationSpeedUp() const;  // what a duration is multiplied by

    // ---- floors, from 1 ----
    int getCurrentFloorLevel() const;
    void setCurrentFloorLevel(int floor);  // ignored if there is no such floor
    void advanceFloor();
    bool isOnLastFloor() const;
    bool isGoldenVault() const;
    bool isNextVaultGoldenVault() const;
    bool isAvoidVossberg() const;  // on this floor, the picked door never has the trap

    // ---- the loot ----
    const Rewards& currentBounty() const { return _bounty; }  // after a loss it holds what was lost
    double openBounty(Text rewardName) const;                 // the amount that is won, but not paid yet
    void addRewardToBounty(const RewardDef&);
    rt::Value getBountyData() const;
    void setBountyData(const Rewards&);  // appends them; call clearBounty first to replace the loot
    void clearBounty() { _bounty.clear(); }
    Rewards awardBounty();   // pays the loot of a won run, only once; returns what was really granted
    std::string lastReward;  // the reward that was last added to the bounty
    Rewards floorRewards;    // drawn for this floor; the picked door has the first, unless it has the trap

    // What a door holds; no value means the trap. See doors/RewardSystem.h.
    std::optional<RewardDef> getDoorReward(bool goldenVault = false, bool avoidVossberg = false,
                                           bool forceVossberg = false,
                                           std::vector<int>* excludeRewards = nullptr,
                                           bool calculateNewReward = false) const;

    std::string getTooltipKey(bool firstKey);  // a hint's key, or empty; `firstKey`: the popup is opening

    // ---- seasons ----
    int currentEventIndex() const { return _events->getCurrentValidEventIndex(); }
    void refreshEvents() { _events->parseTables(); }
    std::string getSeasonIndex() const { return _events->getSeasonKey(currentEventIndex()); }
    std::string getSeasonalKey() const;  // the text key of the season's name, or empty
    std::vector<std::string> getCurrentEventFeaturedRewards() const;
    std::vector<std::string> getCurrentEventFeaturedComponentRewards() const;  // sets of collectibles
    bool lastSeasonCoverViewed() const;

    // ---- drawings, rigs and sounds; a skin is used once it is downloaded ----
    bool isSkinAvailable() const;
    std::string layoutOf(Text screen, Text defaultLayout) const;  // for example "playPopup", "heist_play"
    std::string armatureOf(Text role) const;  // `role`: a key of HeistConfigVO::heistArmatureDefault
    void enqueueAssets();                     // the caller must start the load
    std::vector<std::string> getHeistAssets() const;
    bool areHeistAssetsLoaded() const;

    // The pictures of collectibles behind the doors of this floor, and in the bounty.
    void loadOnDemandAssets();
    void unloadNotWonCollectibles();
    void unloadAllCollectibles();

private:
    std::string skinScene() const;
    HeistConfigVO::ByRole armatures() const;
    void openTheBooks();
    void closeTheBooks(bool lose);
    void startTimer();
    void keepTime();
    void keepPicturesOf(Rewards);

    rt::Ref<HeistEvents> _events;
    rt::Ref<HeistSpecialMoments> _specialMoments;
    rt::Ref<IRewardSystem> _rewardSystem;
    rt::Ref<HeistStateManager> _run;
    Rewards _bounty;
    rt::Milliseconds _totalTime = 0;  // of the run, while the game was in the foreground
    rt::Scope _timer{*this};
    rt::Ref<SceneLease> _collectibles;
};

}  // namespace game

#include "features/story/seasonal/SeasonalNarrativeManager.h"

#include "features/rewards/Rewards.h"
#include "features/rewards/UnseenPrizes.h"
#include "features/story/NarrativePersistence.h"
#include "features/story/StoryAssets.h"
#include "features/story/seasonal/NarrativeQuestManager.h"
#include "features/story/seasonal/NarrativeSeasonalTokenManager.h"
#include "features/story/seasonal/NarrativeTrackingHandler.h"
#include "runtime/clock/TimeSource.h"
#include "services/assets/DLCManager.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StartGameDef.h"
#include "services/bus/StoryNotifications.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "services/player/UserData.h"
#include "ui/popups/NamedPopups.h"

namespace game {

using namespace NotificationType;
using namespace UserData;
using rt::Value;

namespace {

constexpr std::string_view FINAL_REWARDS_CLAIMED = "finalRewardsClaimed";

}  // namespace

SeasonalNarrativeManager& Singleton::seasonalNarrativeManager() {
    return service<SeasonalNarrativeManager>();
}

void SeasonalNarrativeManager::injectDependencies(ServicesManager& services) {
    _tokens = &services.getService<NarrativeSeasonalTokenManager>();
    _questManager = rt::make<NarrativeQuestManager>();
    _questManager->init();
    services.getService<NarrativeManager>();
    _tracking = rt::make<NarrativeTrackingHandler>(*this);
    NarrativeManager::injectDependencies(services);
}

void SeasonalNarrativeManager::initListeners() {
    reloadAfterRecovery();
    on(bus(), NARRATIVE_SEASONAL_FTUE_CLOSE_POPUP, [this] { setFTUEShown(); });
    on(bus(), STATE_RECOVER_COMPLETED, [this] { _questManager->init(); });
    on(bus(), START_GAME, [this] { _currencyOfTheWin.clear(); });
}

// ---- which season is on ----

const SeasonalNarrativeManager::Seasonals& SeasonalNarrativeManager::seasonalSeasons() const {
    const Config<SeasonalNarrativeConfigVO> config = SeasonalNarrativeConfigVO::get();
    if (_seasonalShelf.restock(config, config->seasonalSeasons)) restoreSeasonalSeasons();
    return _seasonalShelf.seasons();
}

SeasonalRef SeasonalNarrativeManager::currentSeasonalSeason() const {
    for (const SeasonalRef& season : seasonalSeasons())
        if (currentSeasonPrefix.empty() ? isSeasonalSeasonActive(*season)
                                        : season->prefix == currentSeasonPrefix)
            return season;
    return nullptr;
}

SeasonalRef SeasonalNarrativeManager::nextSeasonalSeason() const {
    SeasonalRef next;
    for (const SeasonalRef& season : seasonalSeasons())
        if (season->startTime > rt::now() && season->enabled() &&
            (!next || season->startTime < next->startTime))
            next = season;
    return next;
}

std::string SeasonalNarrativeManager::seasonalPrefix() const {
    const SeasonalRef season = currentSeasonalSeason();
    return season ? season->prefix : "";
}

std::string SeasonalNarrativeManager::getSeasonalSkin() const {
    const SeasonalRef season = currentSeasonalSeason();
    return season ? season->skin : "";
}

bool SeasonalNarrativeManager::isSeasonalSeasonActive(const SeasonalNarrative& season) const {
    return season.isOpenAt(rt::now()) &&
           Singleton::user().unlockedLevelId() >= NarrativeSettings::get().seasonalMinLevel &&
           season.enabled() && isDLCDownloaded(season);
}

bool SeasonalNarrativeManager::isCurrentSeasonalSeasonActive() const {
    const SeasonalRef season = currentSeasonalSeason();
    return season && isSeasonalSeasonActive(*season) && !finalRewardsClaimed();
}

bool SeasonalNarrativeManager::isCurrentSeasonalSeasonActiveAndLoaded() const {
    return isCurrentSeasonalSeasonActive() && areAssetsLoaded(*currentSeasonalSeason());
}

bool SeasonalNarrativeManager::areAssetsLoaded(const SeasonalNarrative& season) const {
    const std::string scene = StoryAssets::sceneOfSkin(season.skin);
    StoryAssets::need(scene);
    return Singleton::assetLoader().sceneExists(scene);
}

bool SeasonalNarrativeManager::isDLCDownloaded(const SeasonalNarrative& season) const {
    if (!_downloaded)
        _downloaded = Singleton::dlcManager().isSeasonalNarrativeDownloaded(season.document(), season.skin);
    return _downloaded;
}

NarrativeManager::Seasons SeasonalNarrativeManager::getActiveSeasons() const {
    Seasons active;
    for (const SeasonalRef& season : seasonalSeasons())
        if (season->isOpenAt(rt::now()) && season->enabled()) active.push_back(season);
    return active;
}

SeasonalNarrativeManager::Seasonals
SeasonalNarrativeManager::getAvailableSeasonalNarratives(Completed completed) const {
    Seasonals available;
    for (const SeasonalRef& season : seasonalSeasons()) {
        const bool leftOut =
            completed == Completed::LeftOut && getNarrativeSeasonState(*season) == STATE_COMPLETE;
        if (!leftOut && isSeasonalSeasonActive(*season)) available.push_back(season);
    }
    return available;
}

// ---- saving ----

// Leaves out the saved progress of an earlier story whose id is now used by another one.
Value SeasonalNarrativeManager::savedRecords() const {
    Value records = saved(DM_SEASONAL_SEASONS);
    for (const SeasonalRef& season : _seasonalShelf.seasons()) {
        const std::string key = std::to_string(season->id);
        if (records.has(key) && records[key]["prefix"].text() != season->prefix) records.remove(key);
    }
    return records;
}

// Also saves a season that ended while it was being read, so the reader keeps what they have just paid for.
void SeasonalNarrativeManager::save() {
    Seasons worthSaving;
    for (const SeasonalRef& season : seasonalSeasons())
        if (season->isOpenAt(rt::now()) || season->isStarted()) worthSaving.push_back(season);
    Singleton::gs().saveSoon();
    store(DM_CURRENT_SEASONAL_SEASON, currentSeasonPrefix.empty() ? Value(nullptr) : currentSeasonPrefix);
    store(DM_LAST_SEASONAL_SEASON, nullptr);
    store(DM_SEASONAL_SEASONS, generateSeasonData(savedRecords(), worthSaving));
}

void SeasonalNarrativeManager::load() {
    if (const Value prefix = saved(DM_CURRENT_SEASONAL_SEASON); !prefix.text().empty())
        currentSeasonPrefix = prefix.text();
    seasonalSeasons();
    restoreSeasonalSeasons();
}

void SeasonalNarrativeManager::restoreSeasonalSeasons() const {
    const Value records = savedRecords();
    for (const auto& [key, record] : records.members()) {
        const Seasonals& all = _seasonalShelf.seasons();
        const auto season = std::ranges::find(all, record["prefix"].text(), &SeasonalNarrative::prefix);
        if (season != all.end()) setSeasonData(**season, record);
    }
}

NarrativePersistence& SeasonalNarrativeManager::narrativePersistence() const {
    return Singleton::narrativeManager().narrativePersistence();
}

// ---- the season's introduction ----

bool SeasonalNarrativeManager::isFTUEShown() const {
    const SeasonalRef season = currentSeasonalSeason();
    return season && narrativePersistence().lastSeasonalSeasonIntro() == season->prefix;
}

void SeasonalNarrativeManager::introduceQuests() {
    if (narrativePersistence().lastSeasonalSeasonIntro().empty()) _questManager->countFromNow();
}

void SeasonalNarrativeManager::setFTUEShown() {
    introduceQuests();
    if (const SeasonalRef season = currentSeasonalSeason())
        narrativePersistence().setNewLastSeasonalIntro(season->prefix);
}

bool SeasonalNarrativeManager::hasNews() const {
    return Singleton::user().narrativeFTUEShown() && isCurrentSeasonalSeasonActiveAndLoaded() &&
           !currentSeasonalSeason()->isFinished();
}

rt::Ref<BaseUIBuilderPopup> SeasonalNarrativeManager::introPopup() const {
    if (!hasNews()) return nullptr;
    return makePopupNamed(isFTUEShown() ? "NarrativeQuestMainPopup" : "NarrativeSeasonalStartPopup");
}

// ---- tokens ----

std::string SeasonalNarrativeManager::seasonalTokenNameId() const {
    const SeasonalRef season = currentSeasonalSeason();
    return season ? season->tokenNameId() : "";
}

int SeasonalNarrativeManager::getSeasonalTokensAmount() const {
    const std::string currency = seasonalTokenNameId();
    if (currency.empty()) return 0;
    return Singleton::user().getCurrencyBalance(currency, User::Shown::Truly,
                                                SeasonalNarrative::TOKEN_VARIANT);
}

std::span<const rt::Name> SeasonalNarrativeManager::getTokenObjects() const {
    return _tokens->getSeasonalTokenObjects();
}

bool SeasonalNarrativeManager::validateIfCanSpawnToken(rt::Name objectType, double percentageOfTokens) const {
    return _tokens->validateIfCanSpawnToken(objectType, percentageOfTokens) && currentSeasonalSeason();
}

int SeasonalNarrativeManager::getTemporalTokens() const {
    return _tokens->temporalTokensAmount;
}

int SeasonalNarrativeManager::getUnpaidTokens() const {
    return _tokens->unpaid();
}

int SeasonalNarrativeManager::getTokensToShow() const {
    return _tokens->tokensToShow;
}

void SeasonalNarrativeManager::resetTokensToShow() {
    _tokens->resetTokensToShow();
}

void SeasonalNarrativeManager::claimTokens(int amount) {
    if (currentSeasonalSeason()) _tokens->addTokensToUser(amount, seasonalTokenNameId());
}

void SeasonalNarrativeManager::claimTemporalTokens(int multiplier) {
    if (_currencyOfTheWin.empty()) _currencyOfTheWin = seasonalTokenNameId();
    if (!_currencyOfTheWin.empty()) _tokens->claimTemporalTokens(multiplier, _currencyOfTheWin);
}

void SeasonalNarrativeManager::payForTheWin(int multiplier) {
    if (_currencyOfTheWin.empty() && !isCurrentSeasonalSeasonActive()) return;
    _tracking->onLevelWon(multiplier);
    Singleton::gs().saveSoon();
    claimTemporalTokens(multiplier);
}

void SeasonalNarrativeManager::payLateTokens(int amount, std::string_view currency) {
    const std::string name = currency.empty() ? seasonalTokenNameId() : std::string(currency);
    if (amount > 0 && !name.empty()) _tokens->addTokensToUser(amount, name);
}

bool SeasonalNarrativeManager::canContinueStory() const {
    const NarrativeScene* scene = currentScene();
    const NarrativePart* next = scene ? scene->nextPart() : nullptr;
    return !next || !next->is_cta || next->ctaCost <= getSeasonalTokensAmount();
}

// ---- prizes and quests ----

bool SeasonalNarrativeManager::finalRewardsClaimed() const {
    const SeasonalRef season = currentSeasonalSeason();
    return season && savedRecords()[std::to_string(season->id)][FINAL_REWARDS_CLAIMED].toBool();
}

std::string SeasonalNarrativeManager::finalClaimOf(const SeasonalNarrative& season) {
    return std::string("narrative/").append(season.prefix).append("/final");
}

Rewards SeasonalNarrativeManager::awardSeasonFinalRewards(const SeasonalNarrative& season) {
    save();
    store(DM_SEASONAL_SEASONS, savedRecords().set({std::to_string(season.id), FINAL_REWARDS_CLAIMED}, true));
    const std::string key = finalClaimOf(season);
    const Rewards granted = Singleton::rewardGeneralSystem()
                                .claim(key, season.finalRewards(), Rewarder::SRC_NARRATIVE)
                                .value_or(Rewards());
    UnseenPrizes::add({key, season.titleKey(), "", granted});
    return granted;
}

void SeasonalNarrativeManager::settleEndedSeasons() {
    for (const SeasonalRef& season : Seasonals(seasonalSeasons())) {
        const NarrativeEpisode* episode = season->currentEpisode();
        if (season->isOpenAt(rt::now()) || !season->isStarted() || !episode) continue;
        if (episode->isComplete() && !episode->wasEverClaimed())
            UnseenPrizes::add({finalClaimOf(*season) + std::to_string(episode->id), season->titleKey(), "",
                               awardEpisodeRewards(*season)});
        const bool isPaid = Singleton::rewardGeneralSystem().isClaimed(finalClaimOf(*season)) ||
                            savedRecords()[std::to_string(season->id)][FINAL_REWARDS_CLAIMED].toBool();
        if (season->isFinished() && !isPaid) awardSeasonFinalRewards(*season);
    }
}

NarrativeQuestManager& SeasonalNarrativeManager::questManager() const {
    return *_questManager;
}

bool SeasonalNarrativeManager::hasUnclaimedQuest() const {
    return _questManager->hasUnclaimedQuest();
}

bool SeasonalNarrativeManager::claimQuest(std::string_view difficulty) {
    if (!currentSeasonalSeason() || !_questManager->isClaimable(difficulty)) return false;
    const NarrativeQuestVO& quest = *_questManager->getQuestVO(difficulty);
    trackCompletedQuest(quest);
    _questManager->finishQuest(difficulty);
    claimTokens(quest.token_reward);
    return true;
}

void SeasonalNarrativeManager::trackCompletedQuest(const NarrativeQuestVO& quest) {
    _tracking->trackCompletedQuest(quest);
}

}  // namespace game

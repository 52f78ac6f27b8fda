#include "features/story/NarrativeManager.h"

#include "board/definitions/LevelDef.h"
#include "data/StringUtil.h"
#include "features/rewards/Rewards.h"
#include "features/rewards/UnseenPrizes.h"
#include "features/story/NarrativePersistence.h"
#include "runtime/clock/TimeSource.h"
#include "services/GameConfig.h"
#include "services/assets/DLCManager.h"
#include "services/bus/NotificationType.h"
#include "services/bus/QuestNotifications.h"
#include "services/bus/StoryNotifications.h"
#include "services/gs/GS.h"
#include "services/player/GrantAudit.h"
#include "services/player/SavedMembers.h"
#include "services/player/StateRecovery.h"
#include "services/player/User.h"
#include "services/player/UserData.h"
#include "services/player/WinMultiplier.h"

#include <ctime>

namespace game {

using namespace NotificationType;
using namespace UserData;
using rt::Value;

namespace {

User& user() {
    return Singleton::user();
}

// Reads the saved form of a position: "ep_2_sc_0_pa_5".
StoryPosition positionIn(const Value& progress) {
    const auto pieces = rt::StringUtil::split(progress.text(), '_');
    const auto number = [&](std::size_t place) {
        return place < pieces.size() ? Value(pieces[place]).toInt() : 0;
    };
    return {number(1), number(3), number(5)};
}

// Merges two saved records of a season. Keeps the further position, and whether its episode's prize was paid.
// If the records belong to different stories that used the same id, the one that was started later is kept.
Value furtherReader(const StateRecovery::Copies& copies) {
    const auto placeOf = [](const Value& record) {
        return std::pair(record["timesCompleted"].toInt(), positionIn(record["progress"]));
    };
    const auto& [own, offered, common] = copies;
    const Value& reader = placeOf(own) > placeOf(offered) ? own : offered;
    if (own["prefix"].text() != offered["prefix"].text())
        return own["startedAt"].toInt64() > offered["startedAt"].toInt64() ? own : offered;
    Value merged = StateRecovery::further(copies);
    for (const std::string_view member : {std::string_view("progress"), DM_REWARDS_CLAIMED})
        merged.set(member, reader[member]);
    return merged;
}

Value mergeSeasons(const StateRecovery::Copies& copies) {
    Value merged = copies.offered;
    for (const auto& [id, own] : copies.own.members())
        merged.set(id, merged.has(id) ? furtherReader(copies[id]) : own);
    return merged;
}

const StateRecovery::Rule SEASONS{"features.Narrative.seasons", mergeSeasons};
const StateRecovery::Rule SEASONAL_SEASONS{"features.Narrative.seasonalSeasons", mergeSeasons};
const SavedMembers MEMBERS{"features.Narrative",
                           {{"seasons", Take::ByRule, When::Noted},
                            {"seasonalSeasons", Take::ByRule, When::Noted},
                            {"current*", Take::Offered},
                            {"lastSeason*", Take::Offered},
                            {"rewardsClaimed", Take::Offered},
                            {"newNarrativeContent", Take::Offered},
                            {"FTUEShown", Take::Further},
                            {"tutorialShown", Take::Further},
                            {"pearls", Take::Earned},
                            {"seasonal_token*", Take::Earned}}};

int dayOfTheMonth() {
    const std::time_t time = rt::now() / 1000;
    std::tm local{};
    return localtime_r(&time, &local)->tm_mday;
}

}  // namespace

// Remembers whether the story's tutorial is running, and saves that it was shown.
class NarrativeFTUE : public rt::Object {
public:
    explicit NarrativeFTUE(const NarrativeManager& manager) : _manager(manager) {}

    bool canBeShown() const { return _manager.enabled() && !user().narrativeTutorialShown(); }
    bool forceVignette = false;

private:
    void build() override {
        Object::build();
        on(bus(), NARRATIVE_FTUE_SET_UP, [this] { forceVignette = true; });
        on(bus(), NARRATIVE_FTUE_SET_DOWN, [this] {
            forceVignette = false;
            user().setNarrativeFTUEShown(true);
            user().setNarrativeTutorialShown(true);
        });
        on(bus(), NARRATIVE_FTUE_CLOSE_POPUP, [] { user().setNarrativeTutorialShown(true); });
    }

    const NarrativeManager& _manager;
};

NarrativeManager& Singleton::narrativeManager() {
    return service<NarrativeManager>();
}

void NarrativeManager::injectDependencies(ServicesManager&) {
    _ftue = rt::make<NarrativeFTUE>(*this);
    createPersistence();
    initListeners();
    load();
}

void NarrativeManager::createPersistence() {
    _persistence = rt::make<NarrativePersistence>();
}

NarrativePersistence& NarrativeManager::narrativePersistence() const {
    return *_persistence;
}

void NarrativeManager::initListeners() {
    on(bus(), NARRATIVE_FTUE_SET_DOWN, [this] { topUpPearls(); });
    on(bus(), NARRATIVE_START, [](const Value& season) {  // the reader needs no tutorial any more
        if (!season["seasonal"].toBool() && !user().narrativeFTUEShown()) bus().send(NARRATIVE_FTUE_SET_DOWN);
    });
    reloadAfterRecovery();
}

void NarrativeManager::reloadAfterRecovery() {
    on(bus(), STATE_RECOVER_COMPLETED, [this] { load(); });
}

bool NarrativeManager::enabled() const {
    const NarrativeSettings settings = NarrativeSettings::get();
    return settings.enabled && settings.minLevel <= user().unlockedLevelId() &&
           Singleton::dlcManager().isAtlasDownloaded("narrative");
}

void NarrativeManager::noteNewContentAsSeen() {
    Singleton::user().setFeatureData(F_NARRATIVE, DM_NEW_NARRATIVE_CONTENT, Singleton::gameConfig().VERSION);
}

bool NarrativeManager::hasNewContent() const {
    return saved(DM_NEW_NARRATIVE_CONTENT).text() != Singleton::gameConfig().VERSION;
}

bool NarrativeManager::shouldShowFTUE() const {
    return _ftue->canBeShown();
}

bool NarrativeManager::shouldForceVignettes() const {
    return _ftue->forceVignette;
}

// ---- seasons ----

const NarrativeManager::Seasons& NarrativeManager::seasons() const {
    const Config<NarrativeConfigVO> config = NarrativeConfigVO::get();
    if (_shelf.restock(config, config->seasons)) restoreSeasons();
    return _shelf.seasons();
}

SeasonRef NarrativeManager::getSeason(int id) const {
    const Seasons& all = seasons();
    const auto found = std::ranges::find(all, id, &NarrativeSeason::id);
    return found == all.end() ? nullptr : *found;
}

NarrativeManager::Seasons NarrativeManager::getActiveSeasons() const {
    Seasons active;
    std::ranges::copy_if(seasons(), std::back_inserter(active), &NarrativeSeason::enabled);
    if (const SeasonRef fallback = getSeason(NarrativeSettings::get().defaultSeasonId);
        fallback && active.empty())
        active.push_back(fallback);
    return active;
}

// The next season opens when this one's last prize is taken. Until then, this one stays in progress, even if
// its last line was read.
std::string_view NarrativeManager::getNarrativeSeasonState(const NarrativeSeason& season,
                                                           const NarrativeSeason* previous) {
    const rt::Milliseconds now = rt::now();
    const bool isOver = season.endTime != 0 && season.endTime < now;
    if (now < season.startTime || isOver || (previous && previous->timesCompleted() == 0))
        return STATE_BLOCKED;
    return season.isFinished() ? STATE_COMPLETE : STATE_IN_PROGRESS;
}

void NarrativeManager::setCurrentSeasonId(int id) {
    id = std::min(id, int(seasons().size()));
    if (id <= 1) logStoryReset("currentSeasonId", id);
    id = std::max(id, 1);
    if (const SeasonRef season = getSeason(id); season && season->enabled())
        _lastSeasonId = std::exchange(_currentSeasonId, id);
    if (_currentSeasonId == 0) _currentSeasonId = NarrativeSettings::get().defaultSeasonId;
}

SeasonRef NarrativeManager::currentSeason() const {
    if (SeasonRef season = getSeason(_currentSeasonId)) return season;
    return seasons().empty() ? nullptr : seasons().front();
}

const NarrativeEpisode* NarrativeManager::currentEpisode() const {
    const SeasonRef season = currentSeason();
    return season ? season->currentEpisode() : nullptr;
}

const NarrativeScene* NarrativeManager::currentScene() const {
    const NarrativeEpisode* episode = currentEpisode();
    return episode ? episode->currentScene() : nullptr;
}

const NarrativePart* NarrativeManager::currentPart() const {
    const NarrativeScene* scene = currentScene();
    return scene ? scene->currentPart() : nullptr;
}

// ---- saving ----

Value NarrativeManager::saved(std::string_view member) {
    return user().getFeatureData(F_NARRATIVE, member);
}

void NarrativeManager::store(std::string_view member, Value value) {
    user().setFeatureData(F_NARRATIVE, member, std::move(value));
}

void NarrativeManager::save() {
    Singleton::gs().saveSoon();
    store(DM_CURRENT_SEASON, _currentSeasonId);
    store(DM_LAST_SEASON, _lastSeasonId);
    store(DM_SEASONS, generateSeasonData(saved(DM_SEASONS), getActiveSeasons()));
}

// Changes only the records of the seasons in `active`, and keeps the others. Otherwise a reader would lose
// their place in a season that is inactive while its pictures are missing on the device.
Value NarrativeManager::generateSeasonData(Value records, const Seasons& active) const {
    store(DM_REWARDS_CLAIMED, rewardsClaimed());
    for (const SeasonRef& season : active) {
        const auto [episode, scene, part] = season->position();
        const auto* seasonal = dynamic_cast<const SeasonalNarrative*>(season.get());
        const std::string key = std::to_string(season->id);
        Value record = records[key];
        record.set("progress", rt::StringUtil::replace("ep_%v0_sc_%v1_pa_%v2", episode, scene, part))
            .set("timesCompleted", season->timesCompleted())
            .set("startedAt", season->startedAt)
            .set("lastEpisodeClaimed", season->lastEpisodeClaimed())
            .set(DM_REWARDS_CLAIMED, season->rewardsClaimed)
            .set("prefix", seasonal ? seasonal->prefix : "")
            .set("lastTimeSave", dayOfTheMonth());
        records.set(key, std::move(record));
    }
    return records;
}

void NarrativeManager::load() {
    const int current = saved(DM_CURRENT_SEASON).toInt();
    setCurrentSeasonId(current != 0 ? current : NarrativeSettings::get().defaultSeasonId);
    _lastSeasonId = saved(DM_LAST_SEASON).toInt();
    restoreSeasons();
}

void NarrativeManager::restoreSeasons() const {
    const Value records = saved(DM_SEASONS);
    for (const SeasonRef& season : _shelf.seasons())
        setSeasonData(*season, records[std::to_string(season->id)]);
}

// Never moves the reader back: a saved position counts only if it is not before the current one.
void NarrativeManager::setSeasonData(NarrativeSeason& season, const Value& record) {
    if (!record.isObject()) return;
    season.setLastEpisodeClaimed(record["lastEpisodeClaimed"].toInt());
    season.startedAt = record["startedAt"].isNumber() ? record["startedAt"].toInt64() : 0;
    season.setTimesCompleted(record["timesCompleted"].toInt());

    const StoryPosition position = positionIn(record["progress"]);
    if (position >= season.position()) {
        season.moveTo(position);
        season.rewardsClaimed = record[DM_REWARDS_CLAIMED].toBool(true);
    }
    // A restored save may be older than this episode's prize. The prize is then due again, because the season
    // cannot end without it.
    const NarrativeEpisode* episode = season.currentEpisode();
    season.rewardsClaimed &= episode && episode->isComplete() && episode->wasEverClaimed();
}

// ---- prizes ----

bool NarrativeManager::shouldClaimPearls() const {
    const NarrativeSettings settings = NarrativeSettings::get();
    return settings.enabled &&
           (settings.giveRewardsFromFirstLevel || settings.minLevel <= user().unlockedLevelId());
}

std::optional<RewardDef> NarrativeManager::getPearlReward(const LevelDef& level) const {
    if (!shouldClaimPearls()) return std::nullopt;
    const NarrativeSettings settings = NarrativeSettings::get();
    const int firstWin = user().getLevelValue("statsFirstWinAttempt", level.numericId);
    // Winning level minLevel - 1 opens the theatre, but pays no pearls yet.
    const bool isFirstWin =
        (firstWin == 0 || firstWin == user().getLevelValue("statsAttempts", level.numericId)) &&
        (settings.giveRewardsFromFirstLevel || settings.minLevel <= level.numericId);
    const bool paysAgain = user().isUserAtEOC() && !level.source.empty();
    if (!isFirstWin && !paysAgain) return std::nullopt;

    return rewardNamed(PEARLS, settings.pearlByLevel * winMultiplier(level).value_or(1));
}

void NarrativeManager::onLevelWin(const LevelDef& level) {
    const std::optional<RewardDef> pearls = getPearlReward(level);
    if (!pearls) return;
    const Rewards granted = Singleton::rewardGeneralSystem().claimRewards({*pearls}, Rewarder::SRC_NARRATIVE);
    UnseenPrizes::addToTheWin(granted);
    shouldShowRewardPopup = !std::ranges::all_of(granted, &RewardDef::empty);
}

Rewards NarrativeManager::awardEpisodeRewards(NarrativeSeason& season) {
    const NarrativeEpisode* episode = season.currentEpisode();
    if (!episode || season.rewardsClaimed) return {};
    const Rewards due = episode->rewards();
    const bool isFirstTime = !episode->wasEverClaimed();
    const std::string key = rt::StringUtil::replace("narrative/%v0/%v1", season.identity(), episode->id);

    season.rewardsClaimed = true;
    season.setLastEpisodeClaimed(std::max(season.lastEpisodeClaimed(), episode->id + 1));
    if (season.isComplete()) season.setTimesCompleted(season.timesCompleted() + 1);
    save();
    // Counted with the payment: if the popup counted it, a kill could make it count twice.
    if (!due.empty()) bus().send(NotificationType::QUEST_STEP, {"Narrative", "episode"});

    RewardGeneralSystem& rewards = Singleton::rewardGeneralSystem();
    if (isFirstTime) return rewards.claim(key, due, Rewarder::SRC_NARRATIVE).value_or(Rewards());
    return rewards.claimRewards(due, Rewarder::SRC_NARRATIVE);
}

bool NarrativeManager::rewardsClaimed() const {
    const SeasonRef season = currentSeason();
    return season && season->rewardsClaimed;
}

void NarrativeManager::setRewardsClaimed(bool claimed) {
    const SeasonRef season = currentSeason();
    if (season && std::exchange(season->rewardsClaimed, claimed) != claimed) save();
}

// Gives the player enough pearls for the first paid part, whatever its price.
void NarrativeManager::topUpPearls() {
    const NarrativeSettings settings = NarrativeSettings::get();
    if (settings.giveRewardsFromFirstLevel) return;
    int wanted = settings.startWithPearlsAmount;
    if (const NarrativeScene* scene = currentScene(); scene && !scene->ctaIndexes.empty())
        wanted = std::max(wanted, scene->parts[std::size_t(scene->ctaIndexes.front())].ctaCost);
    const int held = user().getCurrencyBalance(PEARLS), missing = wanted - held;
    if (missing <= 0) return;
    user().addCurrency(missing, PEARLS, User::Source::Earned);
    GrantAudit{"first part", PEARLS, PEARLS, held, user().getCurrencyBalance(PEARLS)}.log();
}

}  // namespace game

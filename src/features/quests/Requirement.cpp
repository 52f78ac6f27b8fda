#include "features/quests/Requirement.h"

#include "features/rewards/FirstTryWinManager.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"

#include <algorithm>
#include <cmath>

namespace game {
namespace {

using namespace RequirementType;
using enum Requirement::Kind;
using rt::Value;

constexpr int ENDLESS = 1'000'000;  // the target of a SpecialCounterRequirement without a quantity

constexpr std::pair<Word, Requirement::Kind> KINDS[] = {
    {QST_TYPE_STAR_COLLECTION, CollectRequirement},
    {QST_TYPE_3_STAR_FINISH, CollectRequirement},
    {QST_TYPE_COMPLETE_LEVEL_TYPE, CollectRequirement},
    {QST_TYPE_SCORE, CollectRequirement},
    {QST_TYPE_WIN_STREAK, CollectRequirement},
    {QST_TYPE_AD, CollectRequirement},
    {QST_TYPE_TRIES, CollectRequirement},
    {QST_TYPE_POWER_UPS_COMBO, CollectRequirement},
    {QST_TYPE_DRINK_COLLECTION, CollectRequirement1TWMultiplier},
    {QST_TYPE_CREATE, CollectRequirement1TWMultiplier},
    {QST_TYPE_FIRST_NEW_LEVELS, FirstNewLevelsRequirement},
    {QST_TYPE_WORLD, CompleteWorldRequirement},
    {QST_TYPE_HEIST, SpecialCounterRequirement},
    {QST_TYPE_NARRATIVE, SpecialCounterRequirement},
    {QST_TYPE_DIORAMA, SpecialCounterRequirement},
    {QST_TYPE_ALBUM, SpecialCounterRequirement},
    {QST_TYPE_BOXES, SpecialCounterRequirement},
    {QST_TYPE_CURRENCY, CurrencyRequirement},
    {QST_TYPE_STICKERS, AlbumUpdateRequirement},
    {QST_TYPE_STICKERS_PACK, AlbumUpdateRequirement},
    {QST_TYPE_ITEM_USAGE, ItemUsageRequirement},
};

// In binary, 100 * 1.1 is slightly more than 110, and must not become 111.
double roundUp(double amount) {
    return std::ceil(amount - 1e-9);
}

int whole(double amount) {
    constexpr double MOST = std::numeric_limits<int>::max();
    return std::isnan(amount) ? 0 : int(std::clamp(amount, -MOST, MOST));
}

}  // namespace

std::optional<Requirement> RequirementFactory::createRequirement(const QuestVO& def) {
    const auto known = std::ranges::find(KINDS, def.quest_type, &std::pair<Word, Requirement::Kind>::first);
    if (known == std::end(KINDS)) return std::nullopt;
    if (known->second == CompleteWorldRequirement &&
        !BootstrapConfig::getEpisodeConfig()->find(def.episode_num))
        return std::nullopt;
    const bool isForTheEnd = def.eoc && def.quest_type == QST_TYPE_COMPLETE_LEVEL_TYPE;
    return Requirement(isForTheEnd ? EOCCollectRequirement : known->second, def);
}

Requirement::Requirement(Kind kind, const QuestVO& def)
    : _kind(kind), _def(def), _questType(def.quest_type), _objectType(def.target),
      _targetAmount(kind == SpecialCounterRequirement && def.quantity == 0 ? ENDLESS : def.quantity) {
    if (kind != CompleteWorldRequirement) return;
    _questType = QST_TYPE_COMPLETE_LEVEL_TYPE;
    _objectType = std::string("world_").append(std::to_string(def.episode_num));
    _maxLevel = BootstrapConfig::getEpisodeConfig()->find(def.episode_num)->maxLevel();
}

// ---- counting ----

int Requirement::count() const {
    return _kind == CompleteWorldRequirement ? int(_completedSet.size()) : _count;
}

void Requirement::setCount(double count) {
    _count = whole(count);
}

bool Requirement::update(const QuestTracker& tracker) {
    if (isComplete() || !accepts(tracker)) return false;
    setCount(_count + amountOf(tracker));

    const bool goesByLevel = collects() || _kind == ItemUsageRequirement;
    if (_kind == CompleteWorldRequirement || (goesByLevel && _def.progression))
        _completedSet.push_back(tracker.levelId);
    if (_kind == FirstNewLevelsRequirement) _completedSet.clear();
    return true;
}

bool Requirement::trackerCounts(const QuestTracker& tracker) const {
    if (tracker.questType != _questType) return false;
    return tracker.objectType == _objectType || _objectType == QST_TYPE_ANY || _questType == QST_TYPE_AD;
}

bool Requirement::accepts(const QuestTracker& tracker) const {
    const int level = tracker.levelId;
    const bool isAboutTarget = tracker.objectType == _objectType;
    switch (_kind) {
    case CollectRequirement:
    case CollectRequirement1TWMultiplier: return trackerCounts(tracker) && isLevelValid(level);
    case EOCCollectRequirement: return level == levelId && trackerCounts(tracker) && isLevelValid(level);
    case FirstNewLevelsRequirement: return checkDataType(tracker.questType) && isNewLevel(level);
    case CompleteWorldRequirement:
        return isAboutTarget && minLevel() <= level && level <= maxLevel() && isLevelValid(level);
    case SpecialCounterRequirement: return isAboutTarget && checkDataType(tracker.questType);
    case CurrencyRequirement:  // only questType tells a level's stars from the currency "stars"
        return isAboutTarget && checkDataType(tracker.questType) &&
               _def.method == (tracker.count < 0 ? "spend" : "add") && tracker.count != 0;
    case AlbumUpdateRequirement: return isAboutTarget && tracker.count > 0;
    case ItemUsageRequirement: return isAboutTarget && isLevelValid(level);
    }
    return false;
}

double Requirement::amountOf(const QuestTracker& tracker) const {
    if (collects()) {  // if a win is reported in parts, they get the same bonus as the whole
        const double earlier = tracker.before > 0 ? withBoostBonus(tracker.before) : 0;
        return (withBoostBonus(tracker.before + tracker.count) - earlier) *
               firstTryMultiplier(tracker.levelId);
    }
    if (_kind == FirstNewLevelsRequirement) return pointsForANewLevel() * firstTryMultiplier(tracker.levelId);
    if (_kind == SpecialCounterRequirement && _objectType == OBJ_TYPE_VAULT)
        return std::max(tracker.count - _count, 0);  // counts only floors below the deepest one so far
    return _kind == CurrencyRequirement ? std::abs(tracker.count) : tracker.count;
}

double Requirement::withBoostBonus(double amount) const {
    if (!isBoostActive) return amount;
    const std::string& type = _def.boosterBonusType;
    const double bonus = _def.boosterBonusAmount, step = _def.boosterBonusThreshold;
    if (type == QuestVO::BONUS_MULTIPLIER) return roundUp(amount * bonus);
    if (type == QuestVO::BONUS_FIXED) return std::trunc(amount + bonus);
    if (type == QuestVO::BONUS_PER_SCORE && step != 0)
        return std::trunc(amount + roundUp(amount / step) * bonus);
    return amount;
}

int Requirement::firstTryMultiplier(int level) const {
    const FirstTryWinManager& firstTry = Singleton::firstTryWinManager();
    if (_kind == CollectRequirement || !firstTry.enabled()) return 1;
    if (_kind == CollectRequirement1TWMultiplier && _objectType == QST_TYPE_TRIES) return 1;
    if (!firstTry.wasWonBefore(level)) return firstTry.getRewardMultiplier(level);

    const auto tries = _kind == CollectRequirement1TWMultiplier ? triesInItsEvent(level) : std::nullopt;
    return tries ? firstTry.getRewardMultiplierByStars(firstTry.getStarsByWinAttempt(*tries)) : 1;
}

bool Requirement::isNewLevel(int level) const {
    if (std::ranges::count(_completedSet, level)) return false;
    const User& user = Singleton::user();
    if (level == user.unlockedLevelId() && user.getLevelValue("statsAttempts", level) <= 1) return true;
    const LevelDef* def = BootstrapConfig::getLevelDictionary().find(level);
    return def && !def->source.empty();
}

// A loss resets a streak only in levels where a win would have counted. A streak that has reached its target
// is never reset, so it can always be claimed.
bool Requirement::failLevel() {
    const int level = RoundRecord::current().level;
    if (_objectType == OBJ_TYPE_WIN_STREAK)
        return !isComplete() && isLevelValid(level) && std::exchange(_count, 0) != 0;

    if (_kind != FirstNewLevelsRequirement || !isNewLevel(level)) return false;
    _completedSet.push_back(level);
    return true;
}

// ---- completion ----

bool Requirement::isComplete() const {
    const bool onlyCounts = _def.forEvent && (collects() || _kind == CompleteWorldRequirement);
    return !onlyCounts && _kind != FirstNewLevelsRequirement && (_forced || count() >= _targetAmount);
}

void Requirement::forceComplete() {
    _forced = true;
    if (_kind != CompleteWorldRequirement && _kind != ItemUsageRequirement) _count = _targetAmount;
}

void Requirement::resetRequirementProgress() {
    if (_kind != SpecialCounterRequirement && _kind != CurrencyRequirement) return;
    _count = 0;
    _forced = false;
}

std::string Requirement::progressString() const {
    int shown = std::min(count(), _targetAmount);
    if (_kind == ItemUsageRequirement) shown = count();
    if (_kind == CompleteWorldRequirement) shown = isComplete() ? _targetAmount : count();
    return std::to_string(shown).append("/").append(std::to_string(_targetAmount));
}

double Requirement::progressPercent() const {
    if (isComplete() || _targetAmount <= 0) return 1;
    return std::clamp(double(count()) / _targetAmount, 0.0, 1.0);
}

// ---- the save ----

void Requirement::loadFromSave(const Value& record) {
    for (const Value& level : record["completedSet"].elements()) _completedSet.push_back(level.toInt());
    // The points for new levels are in the live event's own record; see addEventQuest.
    if (_kind != FirstNewLevelsRequirement) _count = record["count"].toInt();
}

Value Requirement::saveData() const {
    Value record = Value::object({{"completedSet", rt::writeRecord(_completedSet)}});
    if (_kind != CompleteWorldRequirement) record.set("count", _count);
    return record;
}

}  // namespace game

#include "features/heist/doors/HeistFilter.h"

#include "features/heist/HeistConfigVO.h"
#include "features/heist/HeistRecord.h"
#include "features/level/boosters/UnlimitedBoosterManager.h"
#include "runtime/clock/TimeSource.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"

namespace game {
namespace {

using Text = std::string_view;

double millisecondsUntil(rt::Milliseconds end) {
    return double(std::max<rt::Milliseconds>(end - rt::now(), 0));
}

double currency(Text name) {
    return Singleton::user().getCurrencyBalance(name);
}
double eventCurrency(Text name) {
    return Singleton::user().getEventCurrency(name);
}
double hearts(Text) {
    return Singleton::lifeManager().numLife();
}
double unlimitedHearts(Text) {
    return millisecondsUntil(Singleton::lifeManager().infinite_expires_at());
}
double unlimitedBooster(Text name) {
    const UnlimitedBoosterManager& boosters = Singleton::unlimitedBoosterManager();
    const auto kind = boosters.kindNamed(name);
    return kind ? millisecondsUntil(boosters.getTime(kind->name).value_or(0)) : 0;
}

// How much of a reward the player has. A filter for a reward that is not in this table has no effect.
struct HeistTypeReward {
    Text id;
    double (*getCurrentAmount)(Text id);
};
constexpr HeistTypeReward TYPES[] = {{"keys", currency},
                                     {"vessa_coins", currency},
                                     {"heist_bag", currency},
                                     {"pearls", currency},
                                     {"uranium", currency},
                                     {"coins", currency},
                                     {"weekend_league_key", eventCurrency},
                                     {"unlimited_rainbow", unlimitedBooster},
                                     {"unlimited_double_rainbow", unlimitedBooster},
                                     {"unlimited_extra_moves", unlimitedBooster},
                                     {"unlimited_lives", unlimitedHearts},
                                     {"life", hearts}};

}  // namespace

bool HeistFilter::isValid(double currentAmount, int timesPlayedOn) const {
    return !(minValue && currentAmount < *minValue) && !(maxValue && currentAmount >= *maxValue) &&
           !(keepPlayingPayed && timesPlayedOn < *keepPlayingPayed) &&
           !(keepPlayingNotPayed && timesPlayedOn >= *keepPlayingNotPayed);
}

HeistFilters HeistFilters::getParsedFilters() {
    HeistFilters parsed;
    const rt::Value ofTheRun = heistRecord().get(UserData::DM_FILTERS);
    const bool hasOwn = ofTheRun.isObject() && ofTheRun.size() > 0;
    fromValue(hasOwn ? ofTheRun : HeistConfigVO::get()->filters, parsed._filters);
    parsed._timesPlayedOn = heistRecord().get(UserData::DM_KEEP_PLAYING_COUNT).toInt();
    return parsed;
}

bool HeistFilters::applyFilterToRewardData(const HeistPoolEntry& entry) const {
    const HeistFilter* filter = _filters.find(entry.rewardId);
    const auto type = std::ranges::find(TYPES, entry.rewardId, &HeistTypeReward::id);
    if (!filter || !filter->enabled || type == std::end(TYPES)) return true;
    return filter->isValid(type->getCurrentAmount(type->id), _timesPlayedOn);
}

const rt::FieldList& HeistFilter::fields() {
    using F = HeistFilter;
    static const rt::FieldList list{{"enabled", &F::enabled},
                                    {"minValue", &F::minValue},
                                    {"maxValue", &F::maxValue},
                                    {"keepPlayingPayed", &F::keepPlayingPayed},
                                    {"keepPlayingNotPayed", &F::keepPlayingNotPayed}};
    return list;
}

}  // namespace game

#include "features/hub/badges/BadgesOrder.h"

#include "features/diorama/timed/DioramaBadge.h"
#include "features/diorama/timed/DioramaManager.h"
#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/events/cascade/CascadeSalesSetup.h"
#include "features/events/race/RaceEventSetup.h"
#include "features/heist/HeistManager.h"
#include "features/hub/badges/EventBaseBadge.h"
#include "features/hub/badges/FeatureBadges.h"
#include "features/promotions/CRMManager.h"
#include "features/quests/DailyBonusManager.h"
#include "features/story/Narrative.h"
#include "services/GameConfig.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/User.h"

namespace game {
namespace {

const DioramaDef* timedDiorama() {
    const bool starsBuyStickers =
        BootstrapConfig::getFeaturesConfig()->dioramaProgression["enabled"].toBool();
    return starsBuyStickers ? nullptr : Singleton::dioramaManager().currentDiorama();
}

bool hasQuests() {
    return Singleton::user().unlockedLevelId() >= Singleton::gameConfig().COLLECTIONS_UNLOCK;
}

}  // namespace

std::optional<EventDef> BadgesOrder::eventFor(std::string_view type) {
    const EventManager& events = Singleton::eventManager();
    for (const EventDef& ended : events.getEventsWithUnshownEndPopup())
        if (ended.type == type || ended.subtype == type) return ended;

    const EventDef* running =
        type == BadgesTypes::BADGE_TYPE_WL ? events.getWeekendLeague() : events.getActiveEvent(type);
    if (!running || (running->kind().road == EventKind::Trail && events.isEventComplete(*running)))
        return std::nullopt;
    return *running;
}

rt::Ref<IBadge> BadgesOrder::getNextBadge() {
    return _index < _badgesOrder.size() ? getBadge(_badgesOrder[_index++]) : nullptr;
}

rt::Ref<IBadge> BadgesOrder::getBadge(std::string_view type) const {
    using namespace BadgesTypes;
    const rt::Ref<BadgesScheduler>& scheduler = _badgesScheduler;
    if (type == BADGE_TYPE_WL || EventKinds::find(type)) {
        const std::optional<EventDef> event = eventFor(type);
        return event ? EventBadgeFactory(scheduler).create(*event) : nullptr;
    }
    if (type == BADGE_TYPE_DIORAMA && timedDiorama())
        return rt::make<DioramaBadge>(*timedDiorama(), scheduler);
    if (type == BADGE_TYPE_HEIST && Singleton::heistManager().isHeistActive())
        return rt::make<HeistBadge>(scheduler);
    if (type == BADGE_TYPE_SALE && Singleton::crmManager().isSaleBadgeAvailable())
        return rt::make<SaleBadge>(scheduler);
    if (type == BADGE_TYPE_DAILY_WHEEL && Singleton::dailyBonusManager().isDue())
        return rt::make<DailyWheelBadge>(scheduler);
    if (type == BADGE_TYPE_QUEST && hasQuests()) return rt::make<QuestBadge>(scheduler);
    if (type == BADGE_TYPE_NARRATIVE_SEASON &&
        Singleton::seasonalNarrativeManager().isCurrentSeasonalSeasonActiveAndLoaded())
        return rt::make<NarrativeSeasonBadge>(scheduler);
    if (type == BADGE_TYPE_RACE_EVENT && RaceEventSetup::isActiveAndLoaded())
        return rt::make<RaceEventBadge>(*RaceEventSetup().getInstanceFinder().getActiveEventInstance(),
                                        scheduler);
    if (type == BADGE_TYPE_CASCADE_SALES && CascadeSalesSetup::isActiveAndLoaded())
        return rt::make<CascadeSalesBadge>(*CascadeSalesSetup::getActiveEventInstance(), scheduler);
    return nullptr;
}

}  // namespace game

#include "features/diorama/progression/DioramaTracker.h"

#include "features/diorama/progression/Diorama.h"
#include "runtime/clock/TimeSource.h"
#include "services/Singleton.h"
#include "services/analytics/TrackingManager.h"
#include "services/player/User.h"

namespace game {
namespace {

using rt::Value;

Value task(std::string_view eventId, Value subEventId) {
    return Value::object({{"event_id", eventId},
                          {"sub_event_id", std::move(subEventId)},
                          {"task_id", DioramaTracker::DIORAMA},
                          {"level_cd", Singleton::user().unlockedLevelId()},
                          {"event_unix_tm", double(rt::now()) / 1000}});
}

}  // namespace

Value DioramaTracker::trackDioramaStart(const Diorama& diorama) const {
    const Value sent = task(DIORAMA_START, diorama.id());
    Singleton::trackingManager().dioramaRevampStart(sent);
    return sent;
}

Value DioramaTracker::trackDioramaProgress(const Diorama& diorama, const DioramaStickerDef& sticker) const {
    const auto all = double(diorama.getAllStickersIds().size());
    Value sent = task(DIORAMA_PROGRESS, std::to_string(diorama.id()) + "_" + sticker.id);
    sent.set("task_req_qty", sticker.stickerPackCost);
    sent.set("tot_time", rt::now() - diorama.unlockedAt.value_or(rt::now()));
    sent.set("comp_rate", (all - double(diorama.getStickersLeft().size())) / all);
    Singleton::trackingManager().dioramaUpdate(sent);
    return sent;
}

Value DioramaTracker::trackOpenDioramaStickerPack(const DioramaStickerDef& sticker) const {
    const Value sent = Value::object({{"item_id", sticker.id}, {"source", "diorama_stickersPack"}});
    Singleton::trackingManager().pushGameBonus(sent);
    return sent;
}

Value DioramaTracker::trackSpendStars(const DioramaStickerDef& sticker, int starsLeft) const {
    const Value sent = Value::object({{"item_id", "stars"},
                                      {"item_qty", starsLeft + sticker.stickerPackCost},
                                      {"item_bal", starsLeft},
                                      {"bundle_id", STICKER_PACK_STORE_ITEM}});
    Singleton::trackingManager().gamePowerUpCustomItem("", sent);
    return sent;
}

void DioramaTracker::trackMarkStickerAsPlaced(const Diorama& diorama, const DioramaStickerDef& sticker,
                                              int starsLeft) const {
    trackDioramaProgress(diorama, sticker);
    trackOpenDioramaStickerPack(sticker);
    trackSpendStars(sticker, starsLeft);
}

void DioramaTracker::trackClick(std::string_view itemId) const {
    Singleton::trackingManager().appItemClicked(itemId);
}

}  // namespace game

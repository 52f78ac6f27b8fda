#include "features/collections/BoxStoreItemVO.h"

#include "features/store/StoreManager.h"
#include "services/player/ServerTimeManager.h"
#include "services/player/User.h"

namespace game {
namespace {

constexpr double HOUR = 3'600'000;
constexpr std::string_view TIMER = "timer", GIVE_FREE = "give_free", SEPARATOR = ", ";

User& user() {
    return Singleton::user();
}

}  // namespace

void BoxStoreItemVO::afterRead(const rt::Value&) {
    box_ids.clear();
    for (std::size_t from = 0, to = 0; to != box_id.npos; from = to + SEPARATOR.size()) {
        to = box_id.find(SEPARATOR, from);
        box_ids.push_back(box_id.substr(from, to == box_id.npos ? to : to - from));
    }
    const auto says = [this](std::string_view word) { return box_id.find(word) != box_id.npos; };
    if (says("mbox-unique")) rarity = says("uncommon") ? "Uncommon" : says("common") ? "Common" : "Rare";
}

std::string BoxStoreItemVO::currentBoxId() const {
    if (box_ids.empty()) return {};
    const auto index = std::size_t(user().getCurrentBoxId(store_position));
    return box_ids[index < box_ids.size() ? index : 0];
}

rt::Milliseconds BoxStoreItemVO::now() const {
    ServerTimeManager& clock = Singleton::serverTimeManager();
    return box_id == StoreManager::FREE_BOX_ID ? clock.getTime() : clock.estimatedNow();
}

rt::Milliseconds BoxStoreItemVO::timerEnd() const {
    return rt::Value(user().getBoxTimer(currentBoxId(), TIMER)).toInt64();
}

rt::Milliseconds BoxStoreItemVO::nextFreeAt() const {
    return rt::Value(user().getBoxTimer(currentBoxId(), GIVE_FREE)).toInt64();
}

int BoxStoreItemVO::boxesLeft() const {
    return purchase_limit - user().getBoxPurchases(currentBoxId());
}

void BoxStoreItemVO::restartTimer() const {
    if (timer > 0) user().setBoxTimer(currentBoxId(), TIMER, double(now()) + timer * HOUR);
}

void BoxStoreItemVO::takeFreeBox() const {
    user().setBoxTimer(currentBoxId(), GIVE_FREE, double(now()) + give_free * HOUR);
}

void BoxStoreItemVO::rotateIfExpired() const {
    if (timer <= 0 || box_ids.size() < 2 || timerEnd() > now()) return;
    user().setCurrentBoxId(store_position,
                           (user().getCurrentBoxId(store_position) + 1) % int(box_ids.size()));
    restartTimer();
}

const rt::FieldList& BoxStoreItemVO::fields() {
    using B = BoxStoreItemVO;
    static const rt::FieldList list{{"box_id", &B::box_id},
                                    {"store_position", &B::store_position},
                                    {"quantity_rolled", &B::quantity_rolled},
                                    {"price", &B::price},
                                    {"currency_type", &B::currency_type},
                                    {"currency_asset", &B::currency_asset},
                                    {"timer", &B::timer},
                                    {"give_free", &B::give_free},
                                    {"promo_tag", &B::promo_tag},
                                    {"promo_tag_asset", &B::promo_tag_asset},
                                    {"purchase_limit", &B::purchase_limit},
                                    {"custom_icon", &B::custom_icon},
                                    {"enabled", &B::enabled},
                                    {"userstate", &B::userstate},
                                    {"game_store_name", &B::game_store_name},
                                    {"game_store_desc", &B::game_store_desc},
                                    {"box_asset", &B::box_asset},
                                    {"sort_order", &B::sort_order},
                                    {"rarity", &B::rarity},
                                    {"eventsType", &B::eventsType}};
    return list;
}

}  // namespace game

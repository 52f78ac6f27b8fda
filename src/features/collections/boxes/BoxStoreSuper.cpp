#include "features/collections/boxes/BoxStoreSuper.h"

#include "data/StringUtil.h"
#include "features/collections/CollectibleManager.h"
#include "features/collections/boxes/BoxOpening.h"
#include "features/rewards/LootTable.h"
#include "features/rewards/RewardElement.h"
#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"
#include "runtime/touch/Touch.h"
#include "services/bus/NotificationType.h"
#include "services/texts/TextManager.h"
#include "services/texts/TimeFormat.h"

namespace game {

void BoxStoreSuper::startTimer(rt::TextField& field, rt::Milliseconds endTime) {
    const auto show = [this, endTime, field = rt::Weak(field)] {
        const double seconds = double(endTime - _boxData.now()) / 1000;
        field.with([=](rt::TextField& text) {
            text.setText(TimeFormat::formatTimeColon(seconds, {TimeFormat::HOURS, true}));
        });
        return seconds > 0;
    };
    const auto tick = [this, show] {
        if (show()) return;
        _countdown.end();
        _boxData.rotateIfExpired();
        bus().send(BOX_TIMER_EXPIRED);
    };
    _countdown.end();
    _countdown.everyMs(1000, tick);
    _countdown.on(bus(), NotificationType::SERVER_TIME_UPDATED, tick);
    show();
}

bool BoxStoreSuper::checkTouch(const rt::Touch& touch) {
    const rt::Point way = touch.global - touch.start;
    if (touch.phase == rt::TouchPhase::Began) _canActivate = true;
    if (touch.cancelled || std::hypot(way.x, way.y) > DEACTIVATE_DISTANCE) _canActivate = false;
    return touch.phase == rt::TouchPhase::Ended && std::exchange(_canActivate, false);
}

void BoxStoreSuper::showBanner(rt::Container& group) const {
    auto* banner = group.find<rt::Container>("sale_banner");
    if (!banner) return;
    banner->setVisible(!_boxData.promo_tag.empty());
    if (!banner->visible()) return;
    part<rt::TextField>(*banner, TEXT).setText(localized(_boxData.promo_tag));
    if (!_boxData.promo_tag_asset.empty())
        part<rt::Image>(*banner, "collection_store_flag_new")
            .setTexture(texture(_boxData.promo_tag_asset), rt::Image::Fit::KeepSize);
}

void BoxStoreSuper::showBoxesLeft(rt::Container& group) const {
    auto* left = group.find<rt::TextField>("boxes_amount");
    if (!left) return;
    left->setVisible(_boxData.purchase_limit > 0);
    left->setText(rt::StringUtil::replace(localized("ig_store_boxesleft"), _boxData.boxesLeft()));
}

void BoxStoreSuper::showPrice(rt::Container& button, std::string_view textName) const {
    part<rt::TextField>(button, textName).setText(std::to_string(_boxData.price));
    if (!_boxData.currency_asset.empty())
        RewardElement::showIcon(part<rt::Image>(button, "hud_coin_icon"), _boxData.currency_asset);
}

static bool holdsGemsInstead(const LootTable& table) {
    return BoxOpening::holdsOnlyComponents(table) && Singleton::collectibleManager().ownsAllComponents();
}

std::string BoxStoreSuper::contentsOf(const BoxStoreItemVO& box) {
    const bool isAsWritten = !holdsGemsInstead(BoxOpening::tableOf(box.currentBoxId()));
    return Singleton::textManager().getText(isAsWritten ? box.game_store_desc : "box_holds_gems");
}

Rewards BoxStoreSuper::likeliestFirst(const LootTable& table) {
    if (holdsGemsInstead(table)) return {consolationPrize()};
    Rewards rows;
    for (const auto& [key, row] : table.loot) {
        rows.push_back(row);
        if (row.asset.empty()) rows.back().asset = "reward_mystery";
    }
    std::ranges::stable_sort(rows, std::greater(),
                             [&](const RewardDef& row) { return table.weights.get(row.id); });
    return rows;
}

}  // namespace game

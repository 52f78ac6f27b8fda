#include "features/collections/boxes/PrizeCycle.h"

#include "features/collections/boxes/BoxOpening.h"
#include "features/rewards/RewardElement.h"
#include "features/rewards/Rewards.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"

namespace game {

void PrizeCycle::build() {
    forEachSlot([](rt::Container& slot, int) {
        slot.setAlpha(1);
        slot.setScale(1);
    });
    cyclePrizes();
}

void PrizeCycle::forEachSlot(const std::function<void(rt::Container&, int)>& visit) {
    _row.with([&](rt::Container& row) {
        for (int index = 0; index < SLOTS; ++index)
            if (auto* slot = row.find<rt::Container>("component" + std::to_string(index)))
                visit(*slot, index);
    });
}

void PrizeCycle::cyclePrizes() {
    const LootTable table = BoxOpening::tableOf(_boxId);
    forEachSlot([&](rt::Container& slot, int index) {
        fill(slot, table.loot.find("loot_" + std::to_string(_cycleIndex + index)));
    });

    // Pages through all rows of the table. A prize that this player cannot get leaves its slot empty.
    const auto rows = std::ssize(LootConfigVO::get()->definitions.get(_boxId).keys);
    if (rows <= SLOTS) return;
    _cycleIndex = _cycleIndex + SLOTS < rows ? _cycleIndex + SLOTS : 0;
    after(PAGE_SECONDS - FADE_SECONDS, [this] {
        forEachSlot([this](rt::Container& slot, int) {
            tween(slot, FADE_SECONDS).alpha(0).scale(0.9f).repeat(1).yoyo();
        });
    });
    after(PAGE_SECONDS, [this] { cyclePrizes(); });
}

void PrizeCycle::fill(rt::Container& slot, const RewardDef* row) const {
    slot.setVisible(row);
    auto* placeholder = slot.find<rt::Image>("component-all");
    auto* amount = slot.find<rt::TextField>("contemp_stroke_86");
    if (!row || !placeholder || !amount) return;

    const RewardDef prize = Singleton::rewardGeneralSystem()
                                .validateRewardFromRewardDef(*row, Rewarder::SRC_MYSTERYBOX, SafeMode::On)
                                .value_or(*row);
    if (rt::DisplayObject* before = slot.find("prize")) before->dispose();
    auto& picture = slot.addChildAt(rt::make<rt::Image>(), slot.indexOf(*placeholder));
    const rt::Rect frame = placeholder->bounds();
    picture.setName("prize");
    picture.setBox({frame.width, frame.height});
    picture.setPosition(frame.x, frame.y);
    RewardElement::showIcon(picture, prize.asset.empty() ? "reward_mystery" : prize.asset);
    placeholder->setVisible(false);
    amount->setText(amountText(prize));
}

}  // namespace game

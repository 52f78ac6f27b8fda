#include "features/heist/play/HeistRarityElement.h"

#include "features/heist/HeistManager.h"
#include "features/rewards/RewardGeneralSystem.h"

namespace game {

namespace {

constexpr double SHRINK_SECONDS = 0.25;

rt::Color colorOf(std::string_view rarity) {
    constexpr std::pair<std::string_view, rt::Color> COLORS[] = {
        {HeistRewardRarityTypes::UNCOMMON, 0x64d514},
        {HeistRewardRarityTypes::RARE, 0x00c1f6},
        {HeistRewardRarityTypes::SUPER_RARE, 0x9e00ac},
        {HeistRewardRarityTypes::UNIQUE, 0xfd3c00},
    };
    for (const auto& [name, color] : COLORS)
        if (name == rarity) return color;
    return 0x777777;
}

}  // namespace

void HeistRarityElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("numberPlaceHolder", _numberPlaceHolder);
    for (std::size_t i = 0; i < _slots.size(); ++i) {
        const std::string digit = std::to_string(i);
        b.need("bagContainer" + digit, _slots[i].bagContainer);
        b.need("packContainer" + digit, _slots[i].packContainer);
        b.need("heistBag" + digit, _slots[i].heistBag);
        b.need("heistPack" + digit, _slots[i].heistPack);
        b.need("check" + digit, _slots[i].check);
    }
}

void HeistRarityElement::build() {
    UIBuilderUIElement::build();
    _plate = &_numberPlaceHolder->parent()->addChild(rt::make<HeistFloorElement>(_heist));
    _plate->setPosition(_numberPlaceHolder->position());
    _plate->setGoldenVault();
    restoreSizes();
}

void HeistRarityElement::restoreSizes() {
    _plate->scaleToWidth(_numberPlaceHolder->width());
    for (const Slot& slot : _slots)
        for (rt::DisplayObject* part : {slot.bagContainer, slot.packContainer}) part->setScale(1);
}

void HeistRarityElement::setVisual(int floor, Change change) {
    _vaultFloor = floor;
    _change.end();
    restoreSizes();
    if (change == Change::AtOnce) return fill(floor);

    std::vector<rt::DisplayObject*> parts{_plate};
    for (const Slot& slot : _slots) parts.insert(parts.end(), {slot.bagContainer, slot.packContainer});
    for (rt::DisplayObject* part : parts) {
        const float scale = part->scale();
        _change.tween(*part, SHRINK_SECONDS).scale(scale / 2).repeat(1).yoyo();
    }
    _change.after(SHRINK_SECONDS, [this, floor] { fill(floor); });
}

void HeistRarityElement::fill(int floor) {
    _plate->changeNumber(floor);
    const HeistPool pool = _heist.heistEvents().getPoolObject(_heist.currentEventIndex(), floor);
    for (std::size_t i = 0; i < _slots.size(); ++i) {
        const Slot& slot = _slots[i];
        for (rt::DisplayObject* part : {slot.bagContainer, slot.packContainer, slot.check})
            part->setVisible(false);
        if (i < pool.size()) fillSlot(slot, pool[i]);
    }
}

// A tick means that nothing in the reward's replacement list is left for the player to win. A reward without
// such a list gets no tick.
void HeistRarityElement::fillSlot(const Slot& slot, const HeistPoolEntry& entry) {
    slot.bagContainer->setVisible(true);
    slot.heistBag->setTint(colorOf(entry.rarity));
    slot.heistPack->setTint(colorOf(entry.rarity));
    slot.check->setVisible(!entry.replacement.empty() &&
                           !Singleton::rewardGeneralSystem().validateRewardFromId(entry.replacement));
}

}  // namespace game

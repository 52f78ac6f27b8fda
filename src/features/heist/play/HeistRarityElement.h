#pragma once
#include "features/heist/play/HeistFloorElement.h"

namespace game {

struct HeistPoolEntry;

// What a golden floor holds: a bag for each of the first rows of its pool, in the colour of its rarity.
class HeistRarityElement : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "HeistRarityElement";
    enum class Change { AtOnce, Animated };

    explicit HeistRarityElement(const HeistManager& heist)
        : UIBuilderUIElement(NAME, "heist_tv_rarity_row_element", Scaling::ToParent), _heist(heist) {}

    int vaultFloor() const { return _vaultFloor; }  // 0 until it was filled
    void setVisual(int floor, Change = Change::AtOnce);

private:
    struct Slot {
        rt::DisplayObject *bagContainer = nullptr, *packContainer = nullptr, *check = nullptr;
        rt::Image *heistBag = nullptr, *heistPack = nullptr;
    };
    void bind(rt::Binder&) override;
    void build() override;
    void restoreSizes();
    void fill(int floor);
    static void fillSlot(const Slot&, const HeistPoolEntry&);

    const HeistManager& _heist;
    int _vaultFloor = 0;
    rt::DisplayObject* _numberPlaceHolder = nullptr;
    HeistFloorElement* _plate = nullptr;
    std::array<Slot, 4> _slots;
    rt::Scope _change{*this};
};

}  // namespace game

#pragma once
#include "features/rewards/LootTable.h"
#include "features/store/rows/StoreRowElement.h"

namespace game {

// The free box: ready to be opened, or with a countdown to the next one.
class FreeBoxElement : public StoreRowElement {
public:
    explicit FreeBoxElement(LootTable box) : StoreRowElement("free_box", "free_box"), _box(std::move(box)) {}

private:
    void bind(rt::Binder&) override;
    void build() override;
    void onPurchaseButton() override;
    void showState();

    LootTable _box;
    rt::Container *_on = nullptr, *_off = nullptr;
    rt::TextField* _timerText = nullptr;
    rt::Handle _nextTick;
};

}  // namespace game

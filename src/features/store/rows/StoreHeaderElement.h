#pragma once
#include "features/store/page/StoreVariantConfigVO.h"
#include "features/store/rows/StoreUIBuilderUIElement.h"

namespace game {

class Lightning;

// The title above a section of the store, between two flashes of lightning.
class StoreHeaderElement : public StoreUIBuilderUIElement {
public:
    explicit StoreHeaderElement(StoreVariantRow row)
        : StoreUIBuilderUIElement("StoreHeaderElement", "store_expanded_separator"), _row(std::move(row)) {}

private:
    void bind(rt::Binder&) override;
    void build() override;
    void startAnimations() override;
    void stopAnimations() override;

    StoreVariantRow _row;
    rt::TextField* _text = nullptr;
    rt::Container *_lightningsLeft = nullptr, *_lightningsRight = nullptr;
    Lightning *_left = nullptr, *_right = nullptr;
};

}  // namespace game

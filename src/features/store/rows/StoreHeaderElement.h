#pragma once
#include "features/store/page/StoreVariantConfigVO.h"
#include "features/store/rows/StoreUIBuilderUIElement.h"

namespace rt {
class FrameClip;
}

namespace game {

// The sign over a section, between two crackling lines.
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
    std::vector<rt::FrameClip*> _clips;
};

}  // namespace game

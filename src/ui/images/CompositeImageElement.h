#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

// A picture in several parts; its owner chooses how many of them are shown.
class CompositeImageElement : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "CompositeImageElement";

    explicit CompositeImageElement(std::string_view layoutName)
        : UIBuilderUIElement(NAME, layoutName, Scaling::ToParent) {}

    const std::vector<rt::Image*>& images() const { return _images; }  // in the order of the layout

private:
    void build() override {
        UIBuilderUIElement::build();
        for (const auto& child : _sprite->children())
            if (auto* image = dynamic_cast<rt::Image*>(child.get())) _images.push_back(image);
    }

    std::vector<rt::Image*> _images;
};

}  // namespace game

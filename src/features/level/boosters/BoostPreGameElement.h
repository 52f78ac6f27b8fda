#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

// Shown on the popup before a level while a contest pays a bonus: an icon of what to collect.
class BoostPreGameElement : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "BoostPreGameElement";
    BoostPreGameElement() : UIBuilderUIElement(NAME, "boost_preGame_element", Scaling::ToParent) {}

private:
    void bind(rt::Binder&) override;
    void build() override;

    rt::Image* _boostCollectionImage = nullptr;
};

}  // namespace game

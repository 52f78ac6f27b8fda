#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

// A badge on the popup before a level. While an event's quest has a bonus, it shows what that quest counts.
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

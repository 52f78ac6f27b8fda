#pragma once
#include "ui/DigitalNumberElement.h"

namespace game {

class HeistManager;

// The plate of a floor, with its number in two digits: 07.
class HeistFloorElement : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "HeistFloorElement";
    explicit HeistFloorElement(const HeistManager& heist, int floor = 0)
        : UIBuilderUIElement(NAME, "heist_floor_number_element", Scaling::ToParent), _heist(heist),
          _floor(floor) {}

    int floor() const { return _floor; }
    void changeNumber(int floor);
    void setCurrentVault();
    void setUnCurrentVault();
    void setGoldenVault();
    void turnOff();  // shows a blank plate

private:
    void bind(rt::Binder&) override;
    void build() override;
    void light(rt::Color);

    const HeistManager& _heist;
    int _floor;
    rt::Image* _background = nullptr;
    std::array<rt::DisplayObject*, 2> _placeHolders{};
    std::array<DigitalNumberElement*, 2> _digits{};  // units first
};

}  // namespace game

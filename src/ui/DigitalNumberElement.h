#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

// One digit of a lamp display.
class DigitalNumberElement : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "DigitalNumberElement";
    explicit DigitalNumberElement(int digit = 0) : UIBuilderUIElement(NAME, "digitalNumberElement") {
        setNumber(digit);
    }

    int number() const { return _number; }  // -1 until a valid digit is set
    void setNumber(int digit);              // anything but 0 to 9 is ignored
    void setColor(rt::Color);

private:
    void bind(rt::Binder&) override;
    void build() override;
    void showNumber();

    std::array<rt::Image*, 10> _digits{};
    int _number = -1;
};

}  // namespace game

// The parts of the narration layer. Steps find each part by its name.
#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

class UIAbstractElement : public rt::Container {
protected:
    explicit UIAbstractElement(std::string_view name) { setName(name); }
};

// Only its buttons take touches.
class UINarrationContainer : public UIAbstractElement {
public:
    UINarrationContainer() : UIAbstractElement("tutorial_container") {}
    rt::DisplayObject* hitTest(rt::Point local) override;
};

// Marks the place of a figure; it shows nothing itself.
class UICharacter : public UIAbstractElement {
public:
    explicit UICharacter(const rt::Value& /*data*/) : UIAbstractElement("tutorial_character") {}
};

class UIArrow : public UIAbstractElement {
public:
    explicit UIArrow(const rt::Value& /*data*/) : UIAbstractElement("tutorial_arrow") {}

private:
    void build() override;
};

class UIBalloon : public UIBuilderUIElement {
public:
    explicit UIBalloon(rt::Value data);

private:
    void bind(rt::Binder&) override;
    void build() override;
    void addBelowText(rt::Ref<rt::DisplayObject>, float y);
    rt::Point shiftBy(std::string_view xKey, std::string_view yKey) const;

    rt::Value _data;
    rt::TextField* _body = nullptr;
    rt::Image* _image = nullptr;
    rt::DisplayObject* _bubble = nullptr;
};

// Sends "tap" when it is tapped.
class UIButton : public UIBuilderUIElement {
public:
    explicit UIButton(const rt::Value& data)
        : UIBuilderUIElement("tutorial_button", "uiSkipButton"), _textKey(data["text"].toString()) {}

private:
    void bind(rt::Binder&) override;
    void build() override;

    std::string _textKey;
    rt::TextField* _buttonText = nullptr;
    ContainerButton* _containerButton = nullptr;
};

}  // namespace game

#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

// Shows while there is no connection; a tap opens an explanation.
class InternetErrorIconElement : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "InternetErrorIconElement";
    InternetErrorIconElement() : UIBuilderUIElement(NAME, "internet_error_icon_element", Scaling::ToParent) {}

private:
    void bind(rt::Binder&) override;
    void build() override;
    void showStatus(bool online);

    ContainerButton* _connectionButton = nullptr;
};

}  // namespace game

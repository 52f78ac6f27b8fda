#include "features/events/contests/views/LeaderboardHudElement.h"

namespace game {

void LeaderboardHudElement::build() {
    UIBuilderUIElement::build();
    for (const char* name : {"first_button", "current_button", "legends_button"}) {
        tap(&part(*_sprite, name), _tabs[_buttons.size()]);
        _buttons.push_back(&part<ContainerButton>(*_sprite, name));
    }
    disableAllButtonHighlights();
}

void LeaderboardHudElement::turnOnOffHighLight(int tab) {
    for (int i = 0; const ContainerButton* button : _buttons) {
        part(*button, "buttonHighlight").setVisible(i == tab);
        part(*button, "dizzyOff_neonsign_base").setVisible(i++ != tab);
    }
}

}  // namespace game

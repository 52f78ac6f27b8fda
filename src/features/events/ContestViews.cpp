#include "features/events/ContestViews.h"

#include "features/rewards/RewardElement.h"
#include "runtime/controls/ScrollContainer.h"
#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"

namespace game {

void LeaderboardItem::showPortrait(rt::Image& portrait, const Contestant& who) {
    if (!who.asset.empty()) RewardElement::showIcon(portrait, who.asset);
}

void LeaderboardItem::build() {
    UIBuilderUIElement::build();
    part<rt::TextField>(*_sprite, "rank").setText(std::to_string(_who.rank + 1));
    part<rt::TextField>(*_sprite, "playerName").setText(_who.name);
    part<rt::TextField>(*_sprite, "score").setText(rt::numberToText(_who.score));
    showPortrait(part<rt::Image>(*_sprite, "portrait"), _who);
}

void EventTeamScoreView::build() {
    UIBuilderUIElement::build();
    part<rt::TextField>(*_sprite, "team01Score").setText(rt::numberToText(_scores[0]));
    part<rt::TextField>(*_sprite, "team02Score").setText(rt::numberToText(_scores[1]));
}

void LeaderboardHudElement::build() {
    UIBuilderUIElement::build();
    for (std::size_t i = 0; const char* name : {"first_button", "current_button", "legends_button"})
        tap(&part(*_sprite, name), _tabs[i++]);
}

void GSLeaderboardPopup::init() {
    EventPopup::init();
    buttonEvent("button_close", [this] { closePopUp(); });
    std::vector<Contestant> users = getUsers();
    if (const auto player = getUser(); player && std::ranges::count(users, player->id, &Contestant::id) == 0)
        users.push_back(*player);
    for (const Contestant& user : users)
        part<rt::ScrollContainer>(*_sprite, "list").content().add<LeaderboardItem>(user);
}

}  // namespace game

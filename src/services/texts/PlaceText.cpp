#include "services/texts/PlaceText.h"

#include "services/Singleton.h"
#include "services/texts/TextManager.h"

namespace game {

// The first three places have texts of their own. ENDINGS are for later places such as 21st, 22nd and 23rd.
std::string placeText(int place) {
    constexpr const char* PODIUM[] = {"event_reward_popup_st", "event_reward_popup_nd",
                                      "event_reward_popup_rd"};
    constexpr const char* ENDINGS[] = {"event_reward_popup_x1", "event_reward_popup_x2",
                                       "event_reward_popup_x3"};
    TextManager& texts = Singleton::textManager();
    if (place >= 1 && place <= 3) return texts.getText(PODIUM[place - 1]);
    const int last = place % 10;
    const bool hasEnding = last >= 1 && last <= 3 && place / 10 % 10 != 1;
    return texts.getText(hasEnding ? ENDINGS[last - 1] : "event_reward_popup_th", place);
}

}  // namespace game

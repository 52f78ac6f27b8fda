#pragma once
#include "features/rewards/Rewarder.h"

namespace game {

// Prizes under the key of their claim, and the reason for them.
struct Prize {
    std::string key;
    std::string title;  // a text key
    std::string event;  // set if a live event pays the prize
    Rewards goods;

    static std::optional<Prize> from(const rt::Value& saved);  // no value if the saved data is damaged
    static const rt::FieldList& fields();
};

// Prizes that were paid before the player saw them, saved in the player's state. A prize is added in the same
// turn in which it is paid, so one save holds both. It stays until it was shown.
namespace UnseenPrizes {

void add(const Prize&);  // with what was really given; ignores an empty prize
void forget(std::string_view key);
std::vector<Prize> all();
Rewards goodsOf(std::string_view key);               // empty once the prize has been shown
void show(const std::string& key, RewardShow = {});  // in popups; removes the prize when the last one closes

// Everything that the level itself pays for a win is one prize, which the level's result shows.
void addToTheWin(const Rewards& granted);
void forgetTheWin();

}  // namespace UnseenPrizes
}  // namespace game

#pragma once
#include "features/rewards/Rewarder.h"

namespace game {

// Goods under the key of their claim, and what they are for.
struct Prize {
    std::string key;
    std::string title;  // a text key
    std::string event;  // if a live event pays it
    Rewards goods;

    static std::optional<Prize> from(const rt::Value& saved);  // none if that is damaged
    static const rt::FieldList& fields();
};

// Prizes that were paid before the player saw them, saved in the player's state. A prize is added in the turn
// in which it is paid, so that one save holds both, and stays until it has been shown.
namespace UnseenPrizes {

void add(const Prize&);  // with what was really given, if anything was
void forget(std::string_view key);
std::vector<Prize> all();
Rewards goodsOf(std::string_view key);               // empty once they have been shown
void show(const std::string& key, RewardShow = {});  // in reward popups; it is forgotten as the last closes

// All that the round's level pays of its own is one prize, which its result shows.
void addToTheWin(const Rewards& granted);
void forgetTheWin();

}  // namespace UnseenPrizes
}  // namespace game

#pragma once
#include "features/rewards/Rewarder.h"

namespace game {

// The rewards of one claim, with its key and a title that tells the player the reason.
struct Prize {
    std::string key;
    std::string title;  // a text key
    std::string event;  // set if a live event pays the prize
    Rewards goods;

    static std::optional<Prize> from(const rt::Value& saved);  // no value if the saved data is damaged
    static const rt::FieldList& fields();
};

// Prizes that were paid before the player saw them, saved in the player's state. Add a prize in the same turn
// of the loop in which it is paid, so that one save holds both. It stays until it has been shown.
namespace UnseenPrizes {

void add(const Prize&);  // expects what was really given; ignores an empty prize
void forget(std::string_view key);
std::vector<Prize> all();
Rewards goodsOf(std::string_view key);               // empty once the prize has been shown
void show(const std::string& key, RewardShow = {});  // in popups; removes the prize when the last one closes

// Everything that the level itself pays for a win is one prize, which the level's result shows.
void addToTheWin(const Rewards& granted);
void forgetTheWin();

}  // namespace UnseenPrizes
}  // namespace game

#pragma once
#include <functional>
#include <optional>
#include <string_view>

namespace game {

// Offers a booster for sale to a player who has none left. `kind` is User::BOOSTER or User::PREGAME_BOOSTER.
// `answer` is called with the price paid, or with nothing if the player declines or the booster is not sold.
void offerBooster(std::string_view kind, std::string_view name,
                  std::function<void(std::optional<int>)> answer = nullptr);

}  // namespace game

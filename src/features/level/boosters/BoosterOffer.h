#pragma once
#include <functional>
#include <optional>
#include <string_view>

namespace game {

// Asks a player who has none left to buy a booster. `kind` is its list in the player's stock. `answer` gets
// the price paid, or nothing if the player declines or the booster is not sold.
void offerBooster(std::string_view kind, std::string_view name,
                  std::function<void(std::optional<int>)> answer = nullptr);

}  // namespace game

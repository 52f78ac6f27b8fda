#pragma once
#include <functional>
#include <optional>
#include <string_view>

namespace game {

// For a player who has none left. `kind` is where the stock keeps it. The answer is the price that was paid:
// none when the player declines, and at once when it is not sold.
void offerBooster(std::string_view kind, std::string_view name,
                  std::function<void(std::optional<int>)> answer = nullptr);

}  // namespace game

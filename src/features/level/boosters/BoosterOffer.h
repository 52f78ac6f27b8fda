#pragma once
#include <functional>
#include <string_view>

namespace game {

// For a player who has none left. `kind` is where the stock keeps it; one that is not sold is declined at
// once.
void offerBooster(std::string_view kind, std::string_view name, std::function<void()> declined = nullptr);

}  // namespace game

#pragma once
#include <string>
#include <string_view>

namespace game {

std::string moneyText(double amount, std::string_view symbol);  // in the format of the player's language
std::string dollarsText(double amount);                         // "$1,234.50"

}  // namespace game

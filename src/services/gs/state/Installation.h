// Tells which server a store belongs to. A player may use several, and has another saved game on each.
#pragma once
#include "data/Value.h"

#include <string>

namespace game::Installation {

constexpr std::string_view IDENTIFIERS = "__identifiers";  // their key in the store
constexpr std::string_view SERVER = "http.url";

// `descriptor` is the one that GS::init was given.
rt::Value identifiersOf(const rt::Value& descriptor);

// Returns the path of the identifier that names another installation than the descriptor, or an empty text.
std::string differenceOf(const rt::Value& savedIdentifiers, const rt::Value& descriptor);

}  // namespace game::Installation

#pragma once
#include "runtime/core/Object.h"

#include <algorithm>
#include <string>
#include <vector>

namespace game {

// The boosters that the player has picked for the coming level, each once. The level's start uses them up.
class ChosenBoosters : public rt::Object {
public:
    static constexpr rt::Name NAME = "ChosenBoosters";

    const std::vector<std::string>& types() const { return _types; }
    bool contains(std::string_view type) const { return std::ranges::count(_types, type) > 0; }

    void choose(std::string_view type) {
        if (!contains(type)) _types.emplace_back(type);
    }
    void drop(std::string_view type) { std::erase(_types, type); }
    void clear() { _types.clear(); }

private:
    std::vector<std::string> _types;
};

}  // namespace game

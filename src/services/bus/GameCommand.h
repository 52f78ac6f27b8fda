#pragma once
#include "data/Value.h"

namespace game {

// A command line from a tutorial, the booster bar or a developer: name -key value -text "two words"
struct GameCommand {
    std::string name;
    rt::Value param = rt::Value::object();  // valid JSON is parsed; any other value stays a text

    static GameCommand fromString(std::string_view);

    // Replaces white space between double quotes by "&nbsp;", so that the line can be split into words.
    static std::string replaceSpace(std::string_view);
    static std::string restoreSpace(std::string_view);
};

}  // namespace game

#pragma once
#include "data/Value.h"

namespace game {

// A command line from a tutorial, the booster bar or a developer: name -key value -text "two words"
struct GameCommand {
    std::string name;
    rt::Value param = rt::Value::object();  // a value that reads as JSON is parsed; any other stays text

    static GameCommand fromString(std::string_view);

    // White space between double quotes travels as "&nbsp;" while the line is cut into words.
    static std::string replaceSpace(std::string_view);
    static std::string restoreSpace(std::string_view);
};

}  // namespace game

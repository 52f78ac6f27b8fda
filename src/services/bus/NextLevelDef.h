#pragma once
#include "data/Record.h"

namespace game {

// Describes the level that was just finished, for the message "nextLevel".
struct NextLevelDef {
    std::optional<std::string> source;  // event id, empty for a regular level; no value if unknown

    static const rt::FieldList& fields() {
        static const rt::FieldList list{{"source", &NextLevelDef::source}};
        return list;
    }
};

}  // namespace game

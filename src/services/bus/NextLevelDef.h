#pragma once
#include "data/Record.h"

namespace game {

// The payload of the message NEXT_LEVEL. Despite its name, this record describes the level that was just
// finished, not the next one.
struct NextLevelDef {
    std::optional<std::string> source;  // event id, empty for a regular level; no value if unknown

    static const rt::FieldList& fields() {
        static const rt::FieldList list{{"source", &NextLevelDef::source}};
        return list;
    }
};

}  // namespace game

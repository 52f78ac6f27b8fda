#pragma once
#include "data/Record.h"

namespace game {

// What "nextLevel" tells of the level that was just finished.
struct NextLevelDef {
    std::optional<std::string> source;  // event id, empty for a regular level; none without a level

    static const rt::FieldList& fields() {
        static const rt::FieldList list{{"source", &NextLevelDef::source}};
        return list;
    }
};

}  // namespace game

#pragma once
#include "data/Value.h"

#include <set>
#include <vector>

namespace pack {

struct LessonReport {
    std::vector<std::pair<std::string, std::string>>
        mistakes;                           // a word of the file, and what is wrong with it
    std::set<std::string> texts, textures;  // every one that the file uses
};

// The game silently ignores a misspelt command or key, and the player would wait for a step for ever.
LessonReport readTutorials(const rt::Value& tutorialConfig);
LessonReport readCards(const rt::Value& ftueConfig, const rt::Value& tutorialConfig);

}  // namespace pack

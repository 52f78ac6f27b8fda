#pragma once
#include "data/Value.h"

#include <string>

namespace game {

// Choices from the command line, which replace those of content/app.json and of the system.
struct LaunchOptions {
    std::string language;  // a locale such as "ja-JP"
    std::string platform;  // android, amazon, ios, desktop or web
    std::string server;
    std::string url;  // the game starts as if this link had opened it
    bool developer = false;
    rt::Value launchVars;  // what a web page would pass to the game
};

}  // namespace game

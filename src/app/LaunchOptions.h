#pragma once
#include "data/Value.h"

#include <string>

namespace game {

// What the command line may choose differently from content/app.json and the system.
struct LaunchOptions {
    std::string language;  // a locale such as "ja-JP"
    std::string platform;  // android, amazon, ios, desktop or web
    std::string server;
    std::string url;  // the game starts as if this link had opened it
    bool developer = false;
    rt::Value launchVars;  // what a web page would pass to the game
};

}  // namespace game

#pragma once
#include "services/config/BootstrapConfig.h"

namespace game {

// Maps a requested service class to the one that is built instead.
struct ServicesConfigVO {
    // By the services' NAMEs. The document may put a package before them: "com.fernlight.match.quests.".
    std::map<std::string, std::string> definitions;

    static Config<ServicesConfigVO> get();
    static const rt::FieldList& fields();
    void afterRead(const rt::Value& document);
};

}  // namespace game

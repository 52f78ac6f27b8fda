#pragma once
#include "services/config/BootstrapConfig.h"

namespace game {

// Which class serves when another is asked for.
struct ServicesConfigVO {
    // By the services' NAMEs. The document may put a package before them: "com.fernlight.match.quests.".
    std::map<std::string, std::string> definitions;

    static Config<ServicesConfigVO> get();
    static const rt::FieldList& fields();
    void afterRead(const rt::Value& document);
};

}  // namespace game

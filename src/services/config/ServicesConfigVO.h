#pragma once
#include "services/config/BootstrapConfig.h"

namespace game {

// Maps the name of a requested service class to the class that is built instead.
struct ServicesConfigVO {
    // The keys are the services' NAMEs. In the document, a package name may precede them:
    // "com.fernlight.match.quests.".
    std::map<std::string, std::string> definitions;

    static Config<ServicesConfigVO> get();
    static const rt::FieldList& fields();
    void afterRead(const rt::Value& document);
};

}  // namespace game

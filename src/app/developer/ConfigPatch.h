#pragma once
#include "services/config/BootstrapConfig.h"

namespace game {

// Changes one value of a document, until the server next changes any configuration or the game ends.
template <rt::Readable T>
void patchConfig(std::string_view document, rt::Value::Keys place, rt::Value value) {
    rt::Value changed = BootstrapConfig::getConfig(document);
    changed.set(place, std::move(value));
    Singleton::bootstrapConfig().loadCustomVO<T>(changed, document);
}

}  // namespace game

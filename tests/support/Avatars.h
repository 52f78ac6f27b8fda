#pragma once
#include "features/social/avatars/AvatarsManager.h"

namespace test {

// Lets players of any level have avatars. Only these avatars exist, and none is given for reaching a goal.
inline void switchAvatarsOn(std::initializer_list<const char*> ids) {
    game::BootstrapConfig& documents = game::Singleton::bootstrapConfig();
    rt::Value avatars = rt::Value::array();
    for (const char* id : ids) avatars.add(rt::Value::object({{"id", id}, {"asset", id}, {"enabled", true}}));
    documents.store("AvatarsConfig", rt::Value::object({{"avatars", avatars}}));
    documents.store("FeaturesConfig",
                    rt::Value(documents.stored("FeaturesConfig"))
                        .set("avatarFeature", rt::Value::object({{"enabled", true}, {"minLevel", 0}})));
}

}  // namespace test

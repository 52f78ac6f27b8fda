#pragma once
#include "runtime/core/Object.h"
#include "runtime/paint/Texture.h"

#include <map>

namespace game {

// Portraits by the player's id. Temporary portraits can be removed all at once; permanent ones stay.
class MugshotManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "MugshotManager";
    enum class Keep { ForNow, Permanently };

    rt::Texture getTexture(const std::string& id) const {
        for (const auto* textures : {&_tempTextures, &_permTextures})
            if (const auto found = textures->find(id); found != textures->end()) return found->second;
        return {};
    }
    void addTexture(const std::string& id, rt::Texture texture, Keep keep = Keep::ForNow) {
        (keep == Keep::Permanently ? _permTextures : _tempTextures)[id] = std::move(texture);
    }
    void removeTexture(const std::string& id) { _tempTextures.erase(id); }
    void removeAllTextures() { _tempTextures.clear(); }

private:
    std::map<std::string, rt::Texture> _tempTextures, _permTextures;
};

}  // namespace game

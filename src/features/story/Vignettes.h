// STAND-IN
// Only the story scenes that a test has switched on are played.
#pragma once
#include "ui/popups/GenericPopup.h"

#include <set>

namespace game {

class VignetteManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "VignetteManager";
    bool checkVignetteEnabled(const std::string& key) const { return enabledScenes.contains(key); }
    std::set<std::string> enabledScenes;
};

class VignetteDataManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "VignetteDataManager";
    void enqueueAssets(int /*world*/, std::string_view /*vignetteKey*/ = {}) {}
};

// A story scene in one sentence: the text with the scene's key.
class VignettePopup : public GenericPopup {
public:
    VignettePopup(std::string_view key, rt::Action closed);
};

}  // namespace game

// Vignettes: short scenes between levels and around events. Each row of "VignetteConfig" is one screen.
// The code that opens a VignettePopup checks that it is due, and marks it as watched.
#pragma once
#include "features/story/vignettes/VignettePopup.h"

namespace game {

class VignetteManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "VignetteManager";

    static rt::Value vignetteConfig();  // the rows of "VignetteConfig"
    static std::vector<rt::Value> rowsOf(std::string_view vignetteKey);
    bool checkVignetteEnabled(std::string_view vignetteKey) const;  // according to its first row
};

// Loads the pictures of vignettes. `enqueueAssets` first unloads those of its last call.
class VignetteDataManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "VignetteDataManager";

    static void appendImages(const rt::Value& row, std::vector<std::string>& images);

    // Queues the pictures of one vignette. If the key is empty, queues those of the world `episode` instead.
    // Also queues those of active events. The caller starts the loading.
    void enqueueAssets(int episode, std::string_view vignetteKey = {});
    void unloadAssets();
    const std::vector<std::string>& loadedImages() const { return _loadedImages; }

private:
    static std::vector<std::string> vignettesOfEvents();  // see events/popups/EventPopup.cpp

    std::vector<std::string> _loadedImages;
};

}  // namespace game

#pragma once
#include "services/assets/BaseAssetLoader.h"

namespace game {

// The scene loader that finds its files in the package's folders and among the downloaded files.
class FolderAssetLoader : public BaseAssetLoader {
public:
    static constexpr rt::Name NAME = "FolderAssetLoader";

    explicit FolderAssetLoader(AssetManager& assets) : BaseAssetLoader(assets) {}

    void loadSpritesheetsIntoDictionary() override;  // already called by `build`
    // The file replaces a shipped file of the same name.
    void addDownloadedFile(const std::string& absolutePath) override;
    void enqueueFonts() override;
    std::vector<QueueEntry> getLayoutNames() const override;
    std::string getVideoUrl(const std::string& videoName) const override;

protected:
    void build() override;

private:
    bool _scanned = false;
    bool _fontsQueued = false;
};

}  // namespace game

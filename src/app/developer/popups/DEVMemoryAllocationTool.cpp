#include "app/developer/popups/DEVMemoryAllocationTool.h"

#include "runtime/Runtime.h"
#include "runtime/paint/TexturePage.h"
#include "services/Singleton.h"
#include "services/device/VantorMobileWrapper.h"
#include "ui/screens/LayoutUtils.h"

namespace game {
namespace {

constexpr double MEBIBYTE = 1024 * 1024;
constexpr int BYTES_A_PIXEL = 4;

// The memory that all loaded pictures take once they have been drawn, in MiB.
double textureMemory() {
    std::set<const rt::TexturePage*> pages;
    for (const std::string& name : Singleton::assetManager().getTextureNames())
        pages.insert(&Singleton::assetManager().getTexture(name).page());
    double bytes = 0;
    for (const rt::TexturePage* page : pages) bytes += double(page->width()) * page->height() * BYTES_A_PIXEL;
    return bytes / MEBIBYTE;
}

}  // namespace

DEVMemoryAllocationTool::DEVMemoryAllocationTool()
    : FormPopup("Memory", {LayoutUtils::stageWidth(), LayoutUtils::stageHeight()}, 0) {}

void DEVMemoryAllocationTool::build() {
    FormPopup::build();
    setName("DEVMemoryAllocationTool");
    _stateStatus = &addText("");
    _stateStatus->setName("status");
    addButton("Start Process", [this] { start(); });
    addButton("Exit", [this] { removePopUp(); });
    on(*this, rt::REMOVED_FROM_STAGE, [this] {
        if (!_toMeasure.empty()) giveBack();
    });
}

void DEVMemoryAllocationTool::start() {
    if (!_toMeasure.empty()) return;
    _stateStatus->setText("Processing...");
    BaseAssetLoader& loader = Singleton::assetLoader();
    std::set<std::string, std::greater<>> scenes{"game", "uiMap", "perm"};
    for (const std::string& atlas : loader.allAtlases()) scenes.insert(atlas);
    _toMeasure.assign(scenes.begin(), scenes.end());

    const double ram = double(Singleton::vantorMobile().systemInformation().deviceMemoryRam) / MEBIBYTE;
    _copyToClipboard = "RAM: " + rt::numberToText(ram) + " MB\nUnload all atlases\n";
    _before = loader.loadedScenes();
    loader.unloadAllScenes();
    _baseCurrentMemory = textureMemory();
    measureNext();
}

void DEVMemoryAllocationTool::measureNext() {
    Singleton::assetLoader().enqueuePermanentScenes({_toMeasure.back()});
    auto loaded = guarded([this] {
        const double memory = textureMemory(), growth = memory - std::exchange(_baseCurrentMemory, memory);
        _copyToClipboard += _toMeasure.back() + " = " + rt::numberToText(growth) + "\n";
        _toMeasure.pop_back();
        _toMeasure.empty() ? finish() : measureNext();
    });
    Singleton::assetLoader().loadScenes("DEVMemoryAllocationToolAssetLoader", std::move(loaded),
                                        LoadDelay::None);
}

// Restores the scenes that were loaded before the measurement, even if the developer leaves before its end.
void DEVMemoryAllocationTool::giveBack() {
    BaseAssetLoader& loader = Singleton::assetLoader();
    loader.unloadAllScenes();
    loader.enqueue(_before);
    loader.loadScenes("DEVMemoryAllocationToolAssetLoader", nullptr, LoadDelay::None);
}

void DEVMemoryAllocationTool::finish() {
    giveBack();
    _stateStatus->setText("Done");
    after(0.5, [this] { rt::runtime().setClipboard(_copyToClipboard); });
}

}  // namespace game

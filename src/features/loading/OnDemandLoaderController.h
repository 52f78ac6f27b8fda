#pragma once
#include "services/assets/BaseAssetLoader.h"

namespace game {

// Loads the scenes that a popup or a page needs for a moment, without freeing those of the screen below.
//
//     loader.enqueueOnDemand({"stickers_fruit"});
//     loader.loadOnDemand(guarded([this] { show(); }));
class OnDemandLoaderController : public rt::Object {
public:
    static constexpr rt::Name NAME = "OnDemandLoaderController";

    void enqueueOnDemand(const Scenes&);
    // Calls back once, even if the scenes are unloaded meanwhile; at once if no new scene was enqueued.
    void loadOnDemand(rt::Action callback = nullptr, std::string_view key = {});
    void unloadOnDemand(const Scenes&);
    void clearAll();  // drops pending scenes and callbacks; loaded scenes stay

    Scenes filterByScenesAlreadyLoaded(Scenes) const;  // without those that are pending, loading or loaded
    bool isSceneLoaded(const Scenes& scenes) const { return filterByScenesAlreadyLoaded(scenes).empty(); }

private:
    Scenes _chunk;
    rt::Scope _loads{*this};
};

}  // namespace game

#pragma once
#include "services/gs/live/CacheManager.h"
#include "services/gs/popup/Popup.h"

namespace game::gs {

// Downloads the files of campaigns before they are shown, and builds their popups. Sends ASSET_LOADED and
// ASSET_LOAD_FAILED.
class PopupFactory : public rt::EventDispatcher {
public:
    using Files = std::vector<std::string>;  // the files' addresses

    static rt::Ref<PopupFactory> create(SystemServices&, CacheManager&);

    virtual Files getFilesForEvent(const rt::Value& campaign) const = 0;
    virtual void updateFileCache(const Files&) = 0;   // downloads files that are new, or have failed before
    virtual bool filesValid(const Files&) const = 0;  // true if none has failed
    virtual bool filesLoaded(const Files&) const = 0;
    virtual const FileCache& fileCache() const = 0;

    // Returns null if a file has failed. Throws an APIError if the popup cannot be built.
    virtual rt::Ref<Popup> buildPopup(const rt::Value& campaign) = 0;
};

}  // namespace game::gs

#pragma once
#include "services/gs/live/CacheManager.h"
#include "services/gs/popup/Popup.h"

namespace game::gs {

// Fetches the files of campaigns before they are shown, and builds their popups. It sends ASSET_LOADED and
// ASSET_LOAD_FAILED.
class PopupFactory : public rt::EventDispatcher {
public:
    using Files = std::vector<std::string>;  // their addresses

    static rt::Ref<PopupFactory> create(SystemServices&, CacheManager&);

    virtual Files getFilesForEvent(const rt::Value& campaign) const = 0;
    virtual void updateFileCache(const Files&) = 0;   // fetches those that are new, or failed before
    virtual bool filesValid(const Files&) const = 0;  // true if none has failed
    virtual bool filesLoaded(const Files&) const = 0;
    virtual const FileCache& fileCache() const = 0;

    // Null if a file has failed; throws an APIError for a popup that cannot be built.
    virtual rt::Ref<Popup> buildPopup(const rt::Value& campaign) = 0;
};

}  // namespace game::gs

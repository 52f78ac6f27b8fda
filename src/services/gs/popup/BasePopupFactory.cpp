#include "services/gs/popup/BasePopupFactory.h"

#include "services/gs/core/APIError.h"
#include "services/gs/popup/FileCachePopup.h"

namespace game::gs {

using rt::Value;

PopupFactory::Files BasePopupFactory::getFilesForEvent(const Value& campaign) const {
    Files files;
    const auto add = [&](const Value& url) {
        if (url.toBool()) files.push_back(url.toString());
    };
    const Value& popup = campaign["popup"];
    if (popup["type"] == "interactive") {
        add(popup["url"]);
        add(popup["deactivateBtn"]["url"]);
        return files;
    }
    for (const Value& asset : popup["assets"].elements())
        for (const char* key : {"url", "hitUrl", "overUrl"}) add(asset[key]);
    return files;
}

std::optional<BasePopupFactory::FileStatus> BasePopupFactory::statusOf(const std::string& url) const {
    const auto found = _fileStatus.find(url);
    return found == _fileStatus.end() ? std::nullopt : std::optional(found->second);
}

bool BasePopupFactory::filesValid(const Files& files) const {
    return std::ranges::none_of(files, [&](const auto& url) { return statusOf(url) == FileStatus::Error; });
}

bool BasePopupFactory::filesLoaded(const Files& files) const {
    return std::ranges::all_of(files, [&](const auto& url) { return statusOf(url) == FileStatus::Loaded; });
}

rt::Ref<Popup> BasePopupFactory::buildPopup(const Value& campaign) {
    const Value& popup = campaign["popup"];
    if (!popup.isObject()) throw APIError("The campaign has no popup");
    const Files files = getFilesForEvent(campaign);
    if (filesValid(files)) loadFiles(files);
    if (!filesValid(files)) return nullptr;

    const std::string type = popup["type"].toString();
    if (type == "interactive") return rt::make<InteractiveImagePopup>(*this, popup, files, _system);
    if (type == "social_panel" || type == "sale_panel")
        return rt::make<SocialPanelPopup>(*this, popup, files, _system);
    return rt::make<FileCachePopup>(*this, popup, files, _system);
}

}  // namespace game::gs

// The files of campaigns
//
// A campaign's popup names its pictures and clips by their web addresses. Each time the server has sent
// campaigns, the CRM client lists all their files here. Those that are not on the device are downloaded at
// once, so that a popup is complete when it is built. The others are read when a popup needs them. Each file
// is decoded once, and kept for the run.
#pragma once
#include "services/gs/popup/PopupFactory.h"

namespace game::gs {

class BasePopupFactory : public PopupFactory {
public:
    explicit BasePopupFactory(SystemServices& system) : _system(system) {}

    Files getFilesForEvent(const rt::Value& campaign) const override;
    bool filesValid(const Files&) const override;
    bool filesLoaded(const Files&) const override;
    rt::Ref<Popup> buildPopup(const rt::Value& campaign) override;
    const FileCache& fileCache() const override { return _filesCache; }

protected:
    enum class FileStatus { Loading, Loaded, Error, Cached };  // Cached: on the device, but not read yet

    virtual void loadFiles(const Files&) = 0;  // reads the files that are saved on the device
    std::optional<FileStatus> statusOf(const std::string& url) const;

    SystemServices& _system;
    std::map<std::string, FileStatus> _fileStatus;  // by address; a file that was never requested has none
    FileCache _filesCache;
};

}  // namespace game::gs

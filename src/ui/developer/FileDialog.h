#pragma once

#include "ui/developer/FormPopup.h"

#include <set>

namespace rt {
class VirtualList;
}

namespace game {

// Lets a developer pick files or a folder anywhere on the machine. The callback runs exactly once, after the
// dialog has closed: with full paths, or with none when it was cancelled.
class FileDialog : public FormPopup {
public:
    enum class Kind { Open, OpenSeveral, Save, Folder };
    struct Request {
        Kind kind = Kind::Open;
        std::string title;
        std::string folder;  // initial folder; if empty, the one used last
        std::string suggestedName;
        std::string extension;  // such as ".json", which is added to a name without it
    };
    using Paths = std::vector<std::string>;
    using Answer = rt::Function<void(const Paths&)>;

    static bool show(Request, Answer);  // false while another dialog is open; then there is no callback
    FileDialog(Request, Answer);

    void enterFolder(const std::string& path);

private:
    struct Entry {
        std::string name;
        bool isFolder = false;
    };

    void build() override;
    void addPlaces();
    void addList();
    void onRowTapped(const Entry&);
    void confirm();
    void confirmSave(std::string path);
    void answer(const Paths&);
    std::string pathOf(const std::string& name) const;

    Request _request;
    Answer _answer;
    std::string _folder;
    std::vector<Entry> _entries;
    std::set<std::string> _chosen;
    rt::Handle _secondClick;
    rt::TextInput* _folderInput = nullptr;
    rt::TextInput* _nameInput = nullptr;
    rt::VirtualList* _list = nullptr;
};

}  // namespace game

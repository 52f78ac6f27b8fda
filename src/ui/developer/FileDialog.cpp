#include "ui/developer/FileDialog.h"

#include "runtime/Runtime.h"
#include "runtime/controls/ListRow.h"
#include "runtime/controls/Theme.h"
#include "runtime/controls/VirtualList.h"
#include "runtime/files/Folder.h"
#include "runtime/files/UserFiles.h"
#include "ui/developer/InfoPopup.h"
#include "ui/developer/PlumageUIUtil.h"

#include <filesystem>

namespace game {
namespace {

namespace fs = std::filesystem;

constexpr rt::Size SIZE{1100, 1060};
constexpr float LABEL_WIDTH = 110, LIST_HEIGHT = 570;
constexpr double DOUBLE_CLICK_SECONDS = 0.4;

// Shared by all file dialogs of one run.
struct Dialogs : rt::Object {
    rt::Weak<FileDialog> open;
    std::string lastFolder = rt::documentsFolder();
};

Dialogs& dialogs() {
    return rt::runtime().get<Dialogs>();
}

bool isFolder(const std::string& path) {
    std::error_code error;
    return fs::is_directory(path, error);
}

bool exists(const std::string& path) {
    std::error_code error;
    return fs::exists(path, error);
}

std::string_view verbOf(FileDialog::Kind kind) {
    using enum FileDialog::Kind;
    return kind == Save ? "Save" : kind == Folder ? "Choose" : "Open";
}

}  // namespace

bool FileDialog::show(Request request, Answer answer) {
    if (dialogs().open && dialogs().open.get()->stage()) return false;
    const auto dialog = rt::make<FileDialog>(std::move(request), std::move(answer));
    dialogs().open = dialog;
    dialog->addPopUp();
    if (dialog->_request.kind != Kind::Save) return true;
    dialog->_nameInput->setFocus();
    dialog->_nameInput->select(0, dialog->_nameInput->text().rfind('.'));
    return true;
}

FileDialog::FileDialog(Request request, Answer answer)
    : FormPopup(request.title.empty() ? verbOf(request.kind) : request.title, SIZE, LABEL_WIDTH),
      _request(std::move(request)), _answer(std::move(answer)) {}

void FileDialog::build() {
    FormPopup::build();
    setName("FileDialog");
    addPlaces();
    _folderInput = &addInput("Folder:", "", controlWidth());
    on(*_folderInput, rt::ENTER, [this] { enterFolder(_folderInput->text()); });
    addList();
    _nameInput = &addInput("Name:", _request.suggestedName, controlWidth());
    on(*_nameInput, rt::ENTER, [this] { confirm(); });
    if (_request.kind == Kind::Folder) _nameInput->setPrompt("this folder, or a new one in it");

    addButton(verbOf(_request.kind), [this] { confirm(); });
    if (_request.kind == Kind::OpenSeveral)
        addButton("Select all", [this] {
            for (const Entry& entry : _entries)
                if (!entry.isFolder) _chosen.insert(entry.name);
            _list->refresh();
        });
    addCancelButton();
    on(*this, rt::REMOVED_FROM_STAGE, [this] {
        if (const Answer answer = std::exchange(_answer, nullptr)) answer({});
    });
    enterFolder(_request.folder.empty() ? dialogs().lastFolder : _request.folder);
}

void FileDialog::addPlaces() {
    auto& row = form().add<rt::Group>(rt::Arrangement{rt::Arrangement::Horizontal, GAP});
    const auto addPlace = [&](std::string_view label, rt::Action go) {
        row.addChild(PlumageUIUtil::buttonWithLabelAndCallback(scope(), label, std::move(go)));
    };
    addPlace("Up", [this] { enterFolder(pathOf("..")); });
    addPlace("Documents", [this] { enterFolder(rt::documentsFolder()); });
    const std::string content = rt::folderNearProgram("content");
    if (content.empty()) return;
    addPlace("Levels", [this, content] { enterFolder(content + "/levels"); });
    addPlace("Configs", [this, content] { enterFolder(content + "/config"); });
}

void FileDialog::addList() {
    auto& well = form().add<rt::Container>();
    const rt::Rect area{0, 0, formWidth(), LIST_HEIGHT};
    stretch(well.addChild(rt::Theme::current().makeSkin(rt::Skin::Field)), area);
    _list = &well.add<rt::VirtualList>(
        rt::ListRow::HEIGHT, [] { return rt::make<rt::ListRow>(); },
        [this](rt::Control& row, int index) {
            const Entry& entry = _entries[std::size_t(index)];
            static_cast<rt::ListRow&>(row).show(entry.isFolder ? entry.name + "/" : entry.name,
                                                _chosen.contains(entry.name));
        });
    _list->setName("files");
    stretch(*_list, area.inflated(-rt::Theme::current().padding));
    on(*_list, rt::VirtualList::ROW_TAPPED,
       [this](int index) { onRowTapped(Entry(_entries[std::size_t(index)])); });
}

// A folder that does not exist is shown as empty; saving creates it.
void FileDialog::enterFolder(const std::string& path) {
    _folder = fs::path(pathOf(path)).lexically_normal().string();
    if (_folder.size() > 1 && _folder.ends_with('/')) _folder.pop_back();
    _entries.clear();
    _chosen.clear();
    for (const std::string& name : rt::Folder(_folder, rt::Folder::Access::ReadOnly).list()) {
        const Entry entry{name, isFolder(pathOf(name))};
        if (!name.starts_with('.') && (entry.isFolder || _request.kind != Kind::Folder))
            _entries.push_back(entry);
    }
    std::ranges::stable_partition(_entries, &Entry::isFolder);
    _folderInput->setText(_folder);
    _list->setCount(int(_entries.size()));
    _list->scrollTo({});
}

std::string FileDialog::pathOf(const std::string& name) const {
    return (fs::path(_folder) / name).string();
}

void FileDialog::onRowTapped(const Entry& entry) {
    if (entry.isFolder) return enterFolder(entry.name);
    _list->refresh();
    if (_request.kind == Kind::OpenSeveral) {
        if (!_chosen.erase(entry.name)) _chosen.insert(entry.name);
        return;
    }
    if (_secondClick.active() && _chosen.contains(entry.name)) return confirm();
    _chosen = {entry.name};
    _nameInput->setText(entry.name);
    _secondClick = after(DOUBLE_CLICK_SECONDS, [] {});
}

void FileDialog::confirm() {
    if (_folderInput->text() != _folder) enterFolder(_folderInput->text());
    const std::string name = _nameInput->text();
    if (_request.kind == Kind::Folder) return answer({name.empty() ? _folder : pathOf(name)});
    if (_request.kind == Kind::OpenSeveral && !_chosen.empty()) {
        Paths paths;
        for (const std::string& chosen : _chosen) paths.push_back(pathOf(chosen));
        return answer(paths);
    }
    if (name.empty()) return;
    if (isFolder(pathOf(name))) {
        _nameInput->setText(_request.suggestedName);
        return enterFolder(name);
    }
    _request.kind == Kind::Save ? confirmSave(pathOf(name)) : answer({pathOf(name)});
}

void FileDialog::confirmSave(std::string path) {
    if (rt::fileNameOf(path).find(_request.extension) == path.npos) path += _request.extension;
    if (!exists(path)) return answer({path});
    _nameInput->clearFocus();
    const auto question = InfoPopup::show(rt::fileNameOf(path) + "\nis there already.", {"Replace", "Keep"});
    on(*question, InfoPopup::COMPLETE, [this, path](int button) {
        if (button == 0) answer({path});
    });
}

void FileDialog::answer(const Paths& paths) {
    dialogs().lastFolder = fs::path(paths.front()).parent_path().string();
    const Answer answer = std::exchange(_answer, nullptr);
    removePopUp();
    if (answer) answer(paths);
}

}  // namespace game

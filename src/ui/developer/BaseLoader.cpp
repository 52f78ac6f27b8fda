#include "ui/developer/BaseLoader.h"

#include "data/Log.h"
#include "data/formats/Json.h"
#include "data/formats/StableJson.h"
#include "runtime/files/UserFiles.h"
#include "ui/developer/InfoPopup.h"

namespace game {
namespace {

constexpr rt::Logger LOG = rt::getLogger("Files");

}  // namespace

void FileLoader::refuse(const rt::LoadError& error) {
    LOG.error("%s", error.what());
    InfoPopup::show("Error loading file");
}

rt::Value FileLoader::readJson(const std::string& path) {
    const std::optional<std::string> text = rt::readTextFile(path);
    if (!text) throw rt::LoadError(path + " cannot be read");
    return rt::parseJson(*text, path);
}

bool FileLoader::write(const std::string& path, std::string_view text) {
    const std::error_code error = rt::writeTextFile(path, text);
    if (!error) return true;
    LOG.error("%s cannot be written: %s", path.c_str(), error.message().c_str());
    InfoPopup::show(std::string("Error saving file\n").append(error.message()));
    return false;
}

void FileLoader::ask(FileDialog::Request request, FileDialog::Answer chosen) {
    FileDialog::show(std::move(request),
                     guarded([this, chosen = std::move(chosen)](const FileDialog::Paths& paths) {
                         paths.empty() ? send(CANCEL) : chosen(paths);
                     }));
}

FileDialog::Request FileLoader::toSaveJson(std::string_view title) {
    return {.kind = FileDialog::Kind::Save,
            .title = std::string(title),
            .folder = rt::documentsFolder(),
            .extension = ".json"};
}

void FileLoader::announce(const std::string& path) {
    send(CHANGE, rt::Value::object({{"url", std::string("file://").append(path)}}));
}

void BaseLoader::save(rt::Value document) {
    _document = std::move(document);
    if (FILE.empty()) return saveAs();
    write(FILE, rt::toStableJson(_document));
}

void BaseLoader::saveAs() {
    ask(toSaveJson("Save As"), [this](const FileDialog::Paths& paths) {
        if (write(paths.front(), rt::toStableJson(_document))) announce(FILE = paths.front());
    });
}

void BaseLoader::load() {
    ask({}, [this](const FileDialog::Paths& paths) {
        try {
            _document = readJson(paths.front());
        } catch (const rt::LoadError& error) {
            return refuse(error);
        }
        announce(FILE = paths.front());
        send(COMPLETE, _document);
    });
}

}  // namespace game

#pragma once

#include "ui/developer/FileDialog.h"

namespace game {

// What the tools' file loaders share: their events, their dialogs, and how they report a bad file.
class FileLoader : public rt::EventDispatcher {
public:
    static constexpr rt::Message<rt::Value> CHANGE{"change"};  // {url}: the new current file
    static constexpr rt::Message<> CANCEL{"cancel"};

    // Logs what is wrong and where, and shows "Error loading file".
    static void refuse(const rt::LoadError&);
    static rt::Value readJson(const std::string& path);                 // throws a LoadError
    static bool write(const std::string& path, std::string_view text);  // shows a message if it fails

protected:
    void ask(FileDialog::Request, FileDialog::Answer chosen);  // a cancelled dialog sends CANCEL
    static FileDialog::Request toSaveJson(std::string_view title);
    void announce(const std::string& path);
};

// Keeps one JSON document in a file of the developer's choice.
class BaseLoader : public FileLoader {
public:
    static constexpr rt::Message<rt::Value> COMPLETE{"complete"};  // the document that was loaded

    void save(rt::Value document);  // asks for a file name unless one has been chosen
    void load();
    void clearFile() { FILE.clear(); }

    std::string FILE;

private:
    void saveAs();

    rt::Value _document;
};

}  // namespace game

#pragma once

#include "ui/developer/FileDialog.h"

namespace game {

// What the tools' loaders share: their events, their dialogs, and how they say that a file would not do.
class FileLoader : public rt::EventDispatcher {
public:
    static constexpr rt::Message<rt::Value> CHANGE{"change"};  // {url}: this is the current file now
    static constexpr rt::Message<> CANCEL{"cancel"};

    // The log says what is wrong and where; the developer is told "Error loading file".
    static void refuse(const rt::LoadError&);
    static rt::Value readJson(const std::string& path);                 // throws a LoadError
    static bool write(const std::string& path, std::string_view text);  // tells the developer if it fails

protected:
    void ask(FileDialog::Request, FileDialog::Answer chosen);  // a cancelled dialog sends CANCEL
    static FileDialog::Request toSaveJson(std::string_view title);
    void announce(const std::string& path);
};

// Keeps one JSON document in a file of the developer's choice.
class BaseLoader : public FileLoader {
public:
    static constexpr rt::Message<rt::Value> COMPLETE{"complete"};  // the document that was loaded

    void save(rt::Value document);  // asks for a file unless it has one
    void load();
    void clearFile() { FILE.clear(); }

    std::string FILE;

private:
    void saveAs();

    rt::Value _document;
};

}  // namespace game

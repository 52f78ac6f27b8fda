#pragma once
#include "core/Disk.h"
#include "data/Value.h"

#include <map>
#include <pugixml.hpp>

namespace pack {

// One file of content/. A mistake in it is thrown as an `rt::LoadError` that reads "file:line: what".
struct Source {
    fs::path path;
    std::string scene;  // "game" for art/game/effects/hint_frame.svg; empty if in no subfolder of art
    std::string text;

    std::string name() const { return path.stem(); }

    rt::Value jsonObject() const;
    pugi::xml_document xml() const;

    int lineAt(std::size_t offset) const;
    int lineOf(std::string_view words) const;  // the first line that contains the words; else 1
    [[noreturn]] void fail(int line, const std::string& what) const;
    [[noreturn]] void failAtKey(std::string_view key, const std::string& what) const;
};

class UniqueNames {
public:
    void claim(const std::string& name, const Source&, int line = 1);  // the second claim is a mistake

private:
    std::map<std::string, fs::path> _holders;
};

}  // namespace pack

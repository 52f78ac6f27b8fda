// The files of content/sounds and content/music, cut into blocks, lines and words.
#pragma once
#include "core/Source.h"

#include <vector>

namespace pack {

// `marimba gain=0.5 pan=-0.2: C5 E5 G5` has a command, settings and words; `room 0.2` a command and a word.
struct ScriptLine {
    struct Word {
        std::string text;
        int line;
    };

    const Source* source = nullptr;
    int line = 0;
    std::string command;
    std::map<std::string, std::string, std::less<>> settings;
    std::vector<Word> words;

    void allowOnly(std::initializer_list<std::string_view> settingNames) const;
    std::string text(std::string_view setting, std::string_view otherwise = "") const;
    double number(std::string_view setting, double otherwise, double least, double most) const;
    double onlyNumber(double least, double most) const;  // the line's only word, as a number
    double toNumber(const std::string& text, double least, double most) const;

    [[noreturn]] void fail(const std::string& what) const { source->fail(line, what); }
    [[noreturn]] void fail(const Word& word, const std::string& what) const;
};

// A line at the left margin, `sound hm_sfx_pop`, and the indented ones below it.
struct ScriptBlock {
    std::string kind;  // "instrument", "phrase" or "sound"
    std::string name;
    int line = 0;
    std::vector<ScriptLine> lines;
};

std::vector<ScriptBlock> readScript(const Source&);  // the source must outlive the blocks

}  // namespace pack

// The gallery: every popup and page, brought up with sample data
//
// An entry stands in a file named ...Gallery.cpp beside its feature's tests:
//
//     const test::Exhibit QUIT{"quit", [](test::Player& game) {
//         game.toLevel(3);
//         game.open<ConfirmQuitGamePopUp>();
//     }};
//
// `shot 'gallery level'` writes pictures of the entries, for a person to look at. One test shows them all, in
// a phone's window and in a wide one, and finds the flaws that a program can find: see flawsOfWhatShows. It
// also closes each popup, by the back key or else by one of its buttons.
#pragma once
#include "support/Player.h"

#include <source_location>

namespace test {

struct ExhibitOptions {
    std::map<std::string, std::string> documents;  // JSON, laid over the packaged document of that name
    std::string platform;                          // if empty, that of content/app.json
    bool developer = false;
    double settleSeconds = 2;            // between showing the exhibit and checking it
    std::function<void(Player&)> leave;  // closes the popup; if empty, the back key or a button does
};

class Exhibit {
public:
    Exhibit(std::string name, std::function<void(Player&)> show, ExhibitOptions = {},
            std::source_location = std::source_location::current());

    // `folder` is any folder between tests/ and the entry's file, or "all". Without a name: all its entries.
    static std::vector<const Exhibit*> find(std::string_view folder, std::string_view name = {});

    const std::string& name() const { return _name; }
    std::string folder() const;  // "level" for all below tests/features/level

    GameOptions optionsOver(GameOptions) const;
    void bringUp(Player&) const;
    bool leave(Player&) const;  // false if the topmost popup stays whatever the player does

private:
    std::string _name;
    std::vector<std::string> _folders;
    std::function<void(Player&)> _show;
    ExhibitOptions _options;
};

// Anything logged as missing or wrong, texts that are cut off, and buttons that stick out of the window.
std::vector<std::string> flawsOfWhatShows(Ground&);

// Texts that are cut off, or shrank to less than two thirds: for a translator, not for the test.
std::vector<std::string> smallPrintOf(rt::DisplayObject&);

}  // namespace test

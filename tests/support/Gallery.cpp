/*
 * Keeps a register of all exhibits in the program, shows them, looks for visible flaws and closes
 * them again. Each Exhibit enters itself in the register when constructed, and the Gallery test at
 * the end makes two tests of each, for a phone's window and a wide one. A test starts the game
 * with the exhibit's options, brings it up, collects the flaws and then has it leave.
 */
#include "support/Gallery.h"

#include "data/formats/Json.h"
#include "runtime/navigation/PopupLayer.h"
#include "runtime/text/TextField.h"

#include <filesystem>
#include <gmock/gmock.h>

namespace test {
namespace {

using namespace rt;

// Exhibits are globals of several source files, whose order of construction isn't fixed. A static
// inside a function exists from its first use, whichever exhibit comes first.
std::vector<const Exhibit*>& exhibits() {
    static std::vector<const Exhibit*> all;
    return all;
}

Ref<DisplayObject> topmostPopup() {
    const std::vector<Ref<DisplayObject>> popups = PopupLayer::current().popups();
    return popups.empty() ? nullptr : popups.back();
}

// A container with a clip rectangle is taken for one that scrolls, so a button inside it may lie
// out of sight.
bool scrolls(const DisplayObject& object) {
    for (const Container* above = object.parent(); above; above = above->parent())
        if (above->clipRect()) return true;
    return false;
}

// A popup's buttons must lie inside the window. Others may also lie wholly outside, because home has further
// pages beside the one that shows.
bool sticksOut(const DisplayObject& button, Size window) {
    // In a window 640 wide, a right edge at 642 still passes and one at 643 does not.
    constexpr float SLACK = 2;
    const Rect box = button.globalBounds();
    const float right = box.x + box.width, bottom = box.y + box.height;
    if (box.x >= -SLACK && box.y >= -SLACK && right <= window.width + SLACK &&
        bottom <= window.height + SLACK)
        return false;
    // Wholly outside means no overlap at all: in that window, a button that starts at 640 is
    // outside, while one from 600 to 660 is cut by the edge.
    const bool outside = right <= 0 || bottom <= 0 || box.x >= window.width || box.y >= window.height;
    return !scrolls(button) && (!outside || button.isWithin(PopupLayer::current()));
}

// The references are weak because a tap on one button may destroy the others before their turn.
std::vector<Weak<DisplayObject>> buttonsOf(DisplayObject& popup) {
    std::vector<Weak<DisplayObject>> buttons;
    walk(popup, [&](DisplayObject& object, int) {
        if (object.showsHandCursor()) buttons.emplace_back(object);
    });
    // The buttons that close the popup come first, because any other may open a further popup.
    std::ranges::stable_partition(buttons, [](const Weak<DisplayObject>& button) {
        const std::string& name = button.get()->name();
        // Without their first letters the words match in either case: "closeButton" and
        // "btnClose", "exit" and "Exit". Within both groups the buttons keep their order in the
        // tree.
        return name.find("lose") != name.npos || name.find("xit") != name.npos;
    });
    return buttons;
}

}  // namespace

Exhibit::Exhibit(std::string name, std::function<void(Player&)> show, ExhibitOptions options,
                 std::source_location place)
    : _name(std::move(name)), _show(std::move(show)), _options(std::move(options)) {
    // Keeps the folders below tests/: the list is emptied at "tests", so .../tests/features/level/
    // leaves "features" and "level". The default `place` is where the exhibit is declared, not
    // this file.
    for (const auto& folder : std::filesystem::path(place.file_name()).parent_path()) {
        _folders.push_back(folder.string());
        if (folder == "tests") _folders.clear();
    }
    // The register holds the bare address, so an exhibit must live, unmoved, as long as the
    // program.
    exhibits().push_back(this);
}

std::vector<const Exhibit*> Exhibit::find(std::string_view folder, std::string_view name) {
    // Just the last part is compared, and it may match at any depth. Write the folder without a
    // slash at its end, which would make this part empty.
    const std::string last = std::filesystem::path(folder).filename();  // "events" of "features/events"
    std::vector<const Exhibit*> found;
    std::ranges::copy_if(exhibits(), std::back_inserter(found), [&](const Exhibit* exhibit) {
        return (last == "all" || std::ranges::count(exhibit->_folders, last)) &&
               (name.empty() || name == exhibit->_name);
    });
    return found;
}

std::string Exhibit::folder() const {
    // The second folder if there is one, such as "level" of features/level, else the first. The
    // exhibit's file must lie at least one folder below tests/.
    return _folders[_folders.size() > 1 ? 1 : 0];
}

GameOptions Exhibit::optionsOver(GameOptions options) const {
    // emplace keeps what is already there, so the caller's document wins over the exhibit's of the
    // same name. With the platform it is the other way round.
    for (const auto& [name, json] : _options.documents)
        options.documents.emplace(name, parseJson(json, name));
    if (!_options.platform.empty()) options.launch.platform = _options.platform;
    options.launch.developer |= _options.developer;
    return options;
}

void Exhibit::bringUp(Player& game) const {
    _show(game);
    game.wait(_options.settleSeconds);
}

bool Exhibit::leave(Player& game) const {
    // Remembers the popup that is on top now; one that opens later has no say in whether this one
    // has left. A page without popups counts as left at once.
    const Weak<DisplayObject> popup = topmostPopup();
    const auto hasLeft = [&] { return !popup || !popup.get()->parent(); };
    if (hasLeft()) return true;

    _options.leave ? _options.leave(game) : game.press(Key::Back);
    if (game.waitUntil(hasLeft, 3)) return true;
    // The popup is still there, as hasLeft has just said no. Each button gets 3 seconds to close
    // it before the next is tried, and one that is gone or can't be reached is not tapped.
    for (const Weak<DisplayObject>& button : buttonsOf(*popup.get())) {
        if (const auto point = button ? game.reachablePointOf(*button.get()) : std::nullopt) game.tap(*point);
        if (game.waitUntil(hasLeft, 3)) return true;
    }
    // A last, longer wait for a popup that takes its time to close.
    return game.waitUntil(hasLeft, 15);
}

std::vector<std::string> flawsOfWhatShows(Ground& game) {
    // Starts with what the game has complained of so far, then adds what can be seen in the tree.
    std::vector<std::string> flaws = game.complaints();
    walk(game.stage(), [&](DisplayObject& object, int) {
        const auto* field = dynamic_cast<TextField*>(&object);
        if (field && !field->text().empty() && field->overflows())
            flaws.push_back("Cut off: " + describe(object));
        if (object.showsHandCursor() && sticksOut(object, game.stage().size()))
            flaws.push_back("Outside the window: " + describe(object));
    });
    return flaws;
}

std::vector<std::string> smallPrintOf(DisplayObject& root) {
    constexpr float LEAST_SHARE = 0.66f;
    std::vector<std::string> small;
    walk(root, [&](DisplayObject& object, int) {
        const auto* field = dynamic_cast<TextField*>(&object);
        if (!field || field->text().empty()) return;
        // The share of its intended size at which a text is shown. Size 15 of 24 is 0.625 and is
        // listed as "At 62 %", since the cast drops the fraction; 16 of 24 is 0.667 and passes.
        const float share = field->shownSize() / field->format().size;
        if (share < LEAST_SHARE || field->overflows())
            small.push_back("At " + std::to_string(int(100 * share)) + " %" +
                            (field->overflows() ? ", cut off: " : ": ") + describe(object));
    });
    return small;
}

// ---- the test of all entries that are linked into its program ----

struct Gallery : testing::TestWithParam<std::tuple<const Exhibit*, bool>> {};

TEST_P(Gallery, shows_whole_and_can_be_left) {
    const auto [exhibit, wide] = GetParam();
    Player game(exhibit->optionsOver({.ground = {.windowSize = wide ? Size{1600, 900} : Size{640, 1136}}}));
    exhibit->bringUp(game);
    EXPECT_THAT(flawsOfWhatShows(game), testing::IsEmpty());
    EXPECT_TRUE(exhibit->leave(game)) << "it cannot be left:\n" << game.tree();
}

// A program may link this file without any exhibit, and googletest would otherwise report the
// empty suite as a failure.
GTEST_ALLOW_UNINSTANTIATED_PARAMETERIZED_TEST(Gallery);
// googletest asks for the values when it registers the tests, after the globals are constructed,
// so the register is full by then.
INSTANTIATE_TEST_SUITE_P(, Gallery, testing::Combine(testing::ValuesIn(exhibits()), testing::Bool()),
                         [](const auto& entry) {
                             const Exhibit& exhibit = *std::get<0>(entry.param);
                             // Gives names such as "level_quit_wide". googletest wants them unique
                             // and made of letters, digits and underscores, which binds the names
                             // of folders and exhibits too.
                             return exhibit.folder() + "_" + exhibit.name() +
                                    (std::get<1>(entry.param) ? "_wide" : "");
                         });

}  // namespace test

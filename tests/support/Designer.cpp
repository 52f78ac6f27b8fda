/*
 * Works the map editor through taps and keys. enterEditor goes by way of the old map screen and
 * returns once a level is on the board; the other helpers count on that. click is the base of
 * choose, pick, addRow and type, and brings its target into reach first. Most helpers end with a
 * step of the runtime, so that the next one finds the result of the last.
 */
#include "support/Designer.h"

#include "runtime/controls/PickerList.h"
#include "runtime/controls/ScrollContainer.h"
#include "runtime/touch/Input.h"
#include "services/bus/NotificationType.h"
#include "services/worlds/LevelDictionary.h"

#include <gtest/gtest.h>

namespace test::designer {
namespace {

// Goes through all ancestors, because scroll containers may be nested, and centres the object in
// each. With the object's centre at 900 in the content and a box 400 high, the page scrolls to 900
// - 200 = 700.
void scrollTo(rt::DisplayObject& object) {
    for (rt::Container* holder = object.parent(); holder; holder = holder->parent())
        if (auto* page = dynamic_cast<rt::ScrollContainer*>(holder))
            page->scrollTo(object.boundsIn(page->content()).center() - rt::Rect::of(page->box()).center());
}

// The drop-down must be open already: the text goes to whatever takes the keys, and Enter accepts
// the entry it leads to.
void chooseInDropDown(Ground& game, std::string_view item) {
    game.runtime().input().type(std::string(item));
    game.press(rt::Key::Enter);
    game.runtime().step();
}

}  // namespace

void enterEditor(Game& game) {
    game.toHub(3);
    bus().send(game::NotificationType::SHOW_OLD_MAP_SCREEN);
    game.runtime().step();
    game.tap("Editor");
    waitForEditor(game);
}

void waitForEditor(Game& game) {
    // The instance is tested first because desk() dereferences it. A failed assertion leaves just
    // this function, not the test that called it.
    ASSERT_TRUE(game.waitUntil([] { return game::MapEditorScreen::instance() && desk().board().level(); }));
    game.wait(0.6);
}

game::MapEditorScreen& desk() {
    return *game::MapEditorScreen::instance();
}

game::LevelDef* level(int id) {
    return game::BootstrapConfig::getLevelDictionary().find(id);
}

void click(Ground& game, std::string_view name) {
    // The step lets earlier changes take effect before the object is looked up. Scrolling is left
    // out when some point of it can already be tapped.
    game.runtime().step();
    if (rt::DisplayObject* object = game.find(name); object && !game.reachablePointOf(*object))
        scrollTo(*object);
    game.tap(name);
    game.runtime().step();
}

void choose(Ground& game, std::string_view menu, std::string_view entry) {
    click(game, menu);
    click(game, entry);
}

void pick(Ground& game, std::string_view picker, std::string_view item) {
    click(game, picker);
    chooseInDropDown(game, item);
    // Typing may lead to another entry than the one meant, so the selection is compared with the
    // full name.
    EXPECT_EQ(game.the<rt::PickerList>(picker).selectedItem(), item);
}

void addRow(Ground& game, std::string_view grid, std::string_view templateKey) {
    click(game, std::string(grid).append("/+"));
    chooseInDropDown(game, templateKey);
}

void type(Ground& game, std::string_view input, const std::string& text) {
    click(game, input);
    // Selects the old text so that Delete removes all of it; an empty `text` therefore leaves the
    // input empty.
    ctrl(game, 'a');
    game.press(rt::Key::Delete);
    game.runtime().input().type(text);
}

// A capital letter stands for Shift as well: 'z' is Ctrl+Z and 'Z' is Ctrl+Shift+Z.
void ctrl(Ground& game, char key) {
    game.runtime().input().keyDown(
        {.key = rt::Key(std::tolower(key)), .shift = std::isupper(key) != 0, .control = true});
    game.runtime().step();
}

// The point holds for the view as it lies now, so ask again after scrolling or zooming.
rt::Point placeOf(game::Cell cell) {
    const game::EditorGameView& view = desk().controller().view();
    return view.localToGlobal(view.centreOf(cell));
}

void paint(Ground& game, game::Cell cell) {
    game.tap(placeOf(cell));
}

void answerDialog(Ground& game, const std::string& path) {
    type(game, "FileDialog/Name:", path);
    game.press(rt::Key::Enter);
    game.runtime().step();
}

}  // namespace test::designer

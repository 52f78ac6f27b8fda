/*
 * Drives text inputs, a long list and a picker through keys, typed text and taps, as a player
 * would, and then reads their state. The fixture sends keys and text to the runtime's input and
 * not to a control, so what they reach depends on the focus. A test must therefore focus or tap a
 * control before it types.
 */
#include "runtime/controls/PickerList.h"
#include "runtime/controls/TextInput.h"
#include "runtime/controls/VirtualList.h"
#include "runtime/touch/Input.h"
#include "support/Ground.h"

#include <gmock/gmock.h>

namespace {

using namespace rt;

struct EditingControls : testing::Test {
    void key(Key key, bool shift = false, bool control = false) {
        ground.runtime().input().keyDown({key, shift, control});
    }
    void type(const std::string& text) { ground.runtime().input().type(text); }

    test::Ground ground;
};

TEST_F(EditingControls, a_selection_is_cut_pasted_and_typed_over) {
    auto& input = ground.stage().add<TextInput>();
    input.setText("red pëar");
    input.setMaxChars(8);
    input.setFocus();
    for (int letters = 0; letters < 4; ++letters) key(Key::Left, true);
    EXPECT_EQ(input.selectedText(), "pëar");
    key(Key('x'), false, true);
    key(Key::Home);
    key(Key('v'), false, true);
    EXPECT_EQ(input.text(), "pëarred ");
    // Selection offsets count bytes while the limit counts characters. ë takes two bytes, so 0 to
    // 5 is "pëar". "red " remains with 4 of the 8 characters, which leaves room for "lemo" only.
    input.select(0, 5);
    type("lemon");
    EXPECT_EQ(input.text(), "lemored ");

    input.setEditable(false);
    input.selectAll();
    key(Key::Backspace);
    EXPECT_EQ(input.text(), "lemored ");
}

TEST_F(EditingControls, a_text_area_has_lines_and_the_focus_leaves_once) {
    auto& area = ground.stage().add<TextArea>();
    auto& other = ground.stage().add<TextInput>();
    other.setY(400);
    int left = 0;
    const auto probe = make<test::Probe>();
    probe->on(area, FOCUS_OUT, [&] { ++left; });
    ground.tap(Point{50, 50});
    type("ab");
    key(Key::Enter);
    type("ab");
    // Up keeps the column: from behind the second "ab" the cursor goes behind the first, so "c"
    // lands there.
    key(Key::Up);
    type("c");
    EXPECT_EQ(area.text(), "abc\nab");
    key(Key::Home);
    key(Key::End);
    type("d");
    EXPECT_EQ(area.text(), "abcd\nab");
    ground.tap(Point{50, 420});
    EXPECT_TRUE(other.hasFocus());
    EXPECT_EQ(left, 1);
}

TEST_F(EditingControls, the_tab_key_goes_round_the_inputs_of_one_page) {
    auto& layer = ground.stage().add<Container>();
    auto& page = layer.add<Container>();
    // This input is in the same layer but on another page, so Tab must skip it, as it skips the
    // disabled one. The input nested deeper in the page still counts.
    layer.add<Container>().add<TextInput>();
    auto& first = page.add<TextInput>();
    page.add<TextInput>().setEnabled(false);
    auto& last = page.add<Container>().add<TextInput>();
    last.setText("lemon");
    first.setFocus();
    key(Key::Tab);
    EXPECT_TRUE(last.hasFocus());
    EXPECT_EQ(last.selectedText(), "lemon");
    key(Key::Tab);
    EXPECT_TRUE(first.hasFocus());
    key(Key::Tab, true);
    EXPECT_TRUE(last.hasFocus());
}

TEST_F(EditingControls, a_virtual_list_makes_only_the_rows_in_view) {
    int made = 0, tapped = -1;
    auto& list = ground.stage().add<VirtualList>(
        50, [&] { return ++made, make<Button>(); },
        [](Control& row, int index) { row.setName(std::to_string(index)); });
    const auto probe = make<test::Probe>();
    probe->on(list, VirtualList::ROW_TAPPED, [&](int index) { tapped = index; });
    list.setSize(200, 200);
    list.setCount(100'000);
    list.scrollIntoView(70'000);
    ground.tap("70000");
    EXPECT_EQ(tapped, 70'000);
    // Four rows of 50 fill the height of 200, and a fifth is needed when scrolling cuts a row at
    // both ends. The rows are reused and renamed for their new index, so the count does not grow
    // with the list.
    EXPECT_EQ(made, 5);

    list.setCount(2);
    EXPECT_EQ(list.maxScrollPosition().y, 0);
    ground.tap("1");
    EXPECT_EQ(tapped, 1);
    EXPECT_FALSE(list.rowOf(2));
}

TEST_F(EditingControls, a_picker_changes_only_when_an_entry_is_chosen) {
    auto& picker = ground.stage().add<PickerList>();
    picker.setName("picker");
    picker.setItems({"apple", "pear", "plum"});
    ground.tap("picker");
    ground.tap("plum");
    EXPECT_EQ(picker.selectedItem(), "plum");

    ground.tap("picker");
    // Up in the open list only moves the mark. The tap outside closes the list, and "plum" stays
    // chosen.
    key(Key::Up);
    ground.tap(Point{600, 1000});
    EXPECT_FALSE(ground.shows("dropDown"));
    EXPECT_EQ(picker.selectedItem(), "plum");
    picker.setSelectedItem("quince");
    EXPECT_EQ(picker.selectedIndex(), -1);
}

}  // namespace

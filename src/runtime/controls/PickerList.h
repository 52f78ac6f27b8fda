#pragma once

#include "runtime/controls/Button.h"
#include "runtime/paint/Texture.h"

namespace rt {

class Image;
class VirtualList;
struct KeyPress;

// A list that opens at another object, over everything, until an entry is chosen or a touch goes elsewhere.
// The arrow keys and typing the first letters of an entry move the mark, Enter chooses, the back key closes.
class DropDown : public Control {
public:
    static constexpr Message<int> CHOSEN{"chosen"};  // the entry's index, sent after the list has closed
    struct Entry {
        std::string text;
        Texture icon;
    };

    static DropDown& show(DisplayObject& origin, std::vector<Entry>, int marked = -1, float mostHeight = 600);
    explicit DropDown(std::vector<Entry> entries) : _entries(std::move(entries)) {}

private:
    void build() override;
    void arrange(Size) override;
    void hangFrom(const DisplayObject& origin, float mostHeight);
    void onKey(const KeyPress&);
    void seek(std::string_view typed);
    void mark(int index);
    void choose(int index);

    std::vector<Entry> _entries;
    int _marked = -1;
    std::string _typed;
    Handle _typingPause;
    DisplayObject* _face = nullptr;
    VirtualList* _list = nullptr;
};

// Shows the chosen item, and opens the list of all items when it is pressed.
class PickerList : public Button {
public:
    // Sent at every pick, even of the item already selected. If the selection changes, CHANGE comes first.
    static constexpr Message<> PICKED{"picked"};

    const std::vector<std::string>& items() const { return _items; }
    void setItems(std::vector<std::string>);  // selects the first, without a CHANGE
    void setPrompt(std::string_view);         // shows while nothing is selected
    void setListHeight(float height) { _listHeight = height; }
    // How an item shows in the open list; its icon also shows on the picker.
    void setEntryFunction(Function<DropDown::Entry(const std::string& item)>);

    int selectedIndex() const { return _selectedIndex; }  // -1: none
    std::string selectedItem() const;                     // empty: none
    int indexOf(std::string_view item) const;
    // Sends CHANGE if the selection changes. An index out of range clears the selection.
    void setSelectedIndex(int);
    void setSelectedItem(std::string_view item) { setSelectedIndex(indexOf(item)); }
    void pick(int index);  // as the user would

protected:
    void addFace() override;
    Size measure() override;
    void arrange(Size) override;
    void clicked() override;

private:
    DropDown::Entry entryOf(const std::string& item) const;
    void showSelection();

    std::vector<std::string> _items;
    std::string _prompt;
    Function<DropDown::Entry(const std::string&)> _entryFunction;
    int _selectedIndex = -1;
    float _listHeight = 600;
    DisplayObject* _well = nullptr;
    DisplayObject* _arrow = nullptr;
    Image* _icon = nullptr;
};

}  // namespace rt

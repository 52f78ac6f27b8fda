#include "runtime/controls/PickerList.h"

#include "runtime/Runtime.h"
#include "runtime/controls/ListRow.h"
#include "runtime/controls/Theme.h"
#include "runtime/controls/VirtualList.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Stage.h"
#include "runtime/navigation/PopupLayer.h"
#include "runtime/touch/Input.h"

namespace rt {
namespace {

constexpr float NARROWEST_LIST = 440;
constexpr double TYPING_PAUSE_SECONDS = 1;
constexpr int ROWS_A_PAGE = 8;
constexpr float ARROW_ARM = 15, ARROW_THICKNESS = 5, ARROW_ROOM = 48;
constexpr float PROMPT_ALPHA = 0.45f;

Ref<DisplayObject> makeArrow(Color color) {
    const auto arrow = make<Container>();
    arrow->add<Quad>(ARROW_ARM, ARROW_THICKNESS, color);
    arrow->add<Quad>(ARROW_THICKNESS, ARROW_ARM, color);
    arrow->setPivot({ARROW_ARM / 3, ARROW_ARM / 3});
    arrow->setRotation(radians(225));
    return arrow;
}

}  // namespace

// ---- the open list ----

DropDown& DropDown::show(DisplayObject& origin, std::vector<Entry> entries, int marked, float mostHeight) {
    const auto list = make<DropDown>(std::move(entries));
    list->_marked = marked;
    list->hangFrom(origin, mostHeight);
    list->on(origin, REMOVED_FROM_STAGE, [self = list.get()] { self->dispose(); });
    PopupLayer::current().addPopUp(list, PopupLayer::defaultOverlay());
    runtime().input().setFocus(list.get());
    list->_list->scrollToMiddle(marked);
    return *list;
}

void DropDown::build() {
    Control::build();
    setName("dropDown");
    _face = &addChild(Theme::current().makeSkin(Skin::Field));
    _list = &add<VirtualList>(
        ListRow::HEIGHT, [] { return make<ListRow>(); },
        [this](Control& row, int index) {
            const Entry& entry = _entries[std::size_t(index)];
            static_cast<ListRow&>(row).show(entry.text, index == _marked, entry.icon);
        });
    _list->setCount(int(_entries.size()));
    on(*_list, VirtualList::ROW_TAPPED, [this](int index) { choose(index); });
    on(*this, TEXT_INPUT, [this](const std::string& typed) { seek(typed); });
    on(*this, KEY_DOWN, [this](const KeyPress& press, Event& event) {
        event.stop();
        onKey(press);
    });
    on(runtime().stage(), RESIZE, [this] { dispose(); });
    on(runtime().stage(), TOUCH, [this](const Touch& touch) {
        if (touch.phase == TouchPhase::Began && !touch.isOn(*this)) dispose();
    });
}

// The list opens below the origin, or above it if it does not fit below and there is more room above.
void DropDown::hangFrom(const DisplayObject& origin, float mostHeight) {
    const Rect from = origin.globalBounds();
    const Size stage = runtime().stage().size();
    const float below = stage.height - from.bottom();
    const float whole = float(_entries.size()) * ListRow::HEIGHT + 2 * Theme::current().padding;
    const float wanted = std::min(whole, mostHeight);
    const bool hangsBelow = wanted <= below || below >= from.y;
    const Size size{std::min(std::max(from.width, NARROWEST_LIST), stage.width),
                    std::min(wanted, hangsBelow ? below : from.y)};
    setSize(size.width, size.height);
    setPosition(std::clamp(from.x, 0.f, stage.width - size.width),
                hangsBelow ? from.bottom() : from.y - size.height);
    validate();
}

void DropDown::arrange(Size box) {
    stretch(*_face, Rect::of(box));
    stretch(*_list, Rect::of(box).inflated(-Theme::current().padding));
}

void DropDown::onKey(const KeyPress& press) {
    switch (press.key) {
    case Key::Up: return mark(_marked - 1);
    case Key::Down: return mark(_marked + 1);
    case Key::PageUp: return mark(_marked - ROWS_A_PAGE);
    case Key::PageDown: return mark(_marked + ROWS_A_PAGE);
    case Key::Enter: return choose(_marked);
    case Key::Back: return dispose();
    default: return;
    }
}

void DropDown::seek(std::string_view typed) {
    _typed += typed;
    _typingPause.cancel();
    _typingPause = after(TYPING_PAUSE_SECONDS, [this] { _typed.clear(); });
    const auto small = [](unsigned char letter) { return std::tolower(letter); };
    const auto found = std::ranges::find_if(_entries, [&](const Entry& entry) {
        return std::ranges::equal(entry.text.substr(0, _typed.size()), _typed, {}, small, small);
    });
    if (found != _entries.end()) mark(int(found - _entries.begin()));
}

void DropDown::mark(int index) {
    _marked = std::min(std::max(index, 0), int(_entries.size()) - 1);
    _list->refresh();
    _list->scrollIntoView(_marked);
}

void DropDown::choose(int index) {
    removeFromParent();
    if (index >= 0) send(CHOSEN, index);
}

// ---- the picker ----

void PickerList::setItems(std::vector<std::string> items) {
    _items = std::move(items);
    _selectedIndex = _items.empty() ? -1 : 0;
    showSelection();
}

void PickerList::setPrompt(std::string_view prompt) {
    _prompt = prompt;
    showSelection();
}

void PickerList::setEntryFunction(Function<DropDown::Entry(const std::string&)> function) {
    _entryFunction = std::move(function);
    showSelection();
}

std::string PickerList::selectedItem() const {
    return _selectedIndex < 0 ? "" : _items[std::size_t(_selectedIndex)];
}

int PickerList::indexOf(std::string_view item) const {
    const auto found = std::ranges::find(_items, item);
    return found == _items.end() ? -1 : int(found - _items.begin());
}

void PickerList::setSelectedIndex(int index) {
    if (index < 0 || index >= std::ssize(_items)) index = -1;
    if (std::exchange(_selectedIndex, index) == index) return;
    showSelection();
    send(CHANGE);
}

void PickerList::pick(int index) {
    setSelectedIndex(index);
    send(PICKED);
}

void PickerList::clicked() {
    std::vector<DropDown::Entry> entries;
    for (const std::string& item : _items) entries.push_back(entryOf(item));
    if (entries.empty()) return;
    on(DropDown::show(*this, std::move(entries), _selectedIndex, _listHeight), DropDown::CHOSEN,
       [this](int index) { pick(index); });
}

DropDown::Entry PickerList::entryOf(const std::string& item) const {
    return _entryFunction ? _entryFunction(item) : DropDown::Entry{item};
}

void PickerList::showSelection() {
    const bool isPicked = _selectedIndex >= 0;
    setLabel(isPicked ? selectedItem() : _prompt);
    _label->setAlpha(isPicked ? 1 : PROMPT_ALPHA);
    _icon->setTexture(isPicked ? entryOf(selectedItem()).icon : Texture());
    _icon->setVisible(bool(_icon->texture()));
    invalidate();
}

void PickerList::addFace() {
    const Theme& theme = Theme::current();
    _well = &addChild(theme.makeSkin(Skin::Field));
    _arrow = &addChild(makeArrow(theme.input.color));
    _icon = &add<Image>();
    _icon->setVisible(false);
    _label->setFormat(theme.input);
}

Size PickerList::measure() {
    const float height = Theme::current().controlHeight;
    return {5 * height, height};
}

void PickerList::arrange(Size box) {
    const float padding = Theme::current().padding, side = box.height - padding;
    stretch(*_well, Rect::of(box));
    _arrow->setPosition(box.width - ARROW_ROOM * 0.6f, box.height / 2);
    _icon->setScale(side / std::max({_icon->box().width, _icon->box().height, 1.f}));
    _icon->alignPivot();
    _icon->setPosition(padding + side / 2, box.height / 2);

    const float left = padding + (_icon->visible() ? side + padding / 2 : 0);
    _label->setScale(
        std::clamp((box.width - left - ARROW_ROOM) / std::max(_label->box().width, 1.f), 0.f, 1.f));
    _label->setPosition(left, (box.height - _label->height()) / 2);
}

}  // namespace rt

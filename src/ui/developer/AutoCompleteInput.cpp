#include "ui/developer/AutoCompleteInput.h"

#include "runtime/Runtime.h"
#include "runtime/controls/ListRow.h"
#include "runtime/controls/Theme.h"
#include "runtime/controls/VirtualList.h"
#include "runtime/display/Stage.h"
#include "runtime/navigation/PopupLayer.h"
#include "runtime/touch/Touch.h"

namespace game {
namespace {

constexpr std::size_t MOST_ROWS = 6;

bool contains(std::string_view text, std::string_view part) {
    const auto small = [](unsigned char letter) { return std::tolower(letter); };
    return !std::ranges::search(text, part, {}, small, small).empty();
}

}  // namespace

void AutoCompleteInput::build() {
    TextInput::build();
    _panel = rt::make<rt::Control>();
    _panel->setName("suggestions");
    _panel->addChild(rt::Theme::current().makeSkin(rt::Skin::Field));
    _list = &_panel->add<rt::VirtualList>(
        rt::ListRow::HEIGHT, [] { return rt::make<rt::ListRow>(); },
        [this](rt::Control& row, int index) {
            static_cast<rt::ListRow&>(row).show(_suggestions[std::size_t(index)], false);
        });
    on(*_list, rt::VirtualList::ROW_TAPPED, [this](int index) { take(index); });
    on(*this, rt::CHANGE, [this] { hasFocus() ? suggest() : close(); });
    on(*this, rt::ENTER, [this] { clearFocus(); });
    on(*this, rt::REMOVED_FROM_STAGE, [this] { close(); });
    // The list stays open if the touch that takes the focus away is on the list itself.
    on(rt::runtime().stage(), rt::TOUCH, [this](const rt::Touch& touch) {
        if (touch.phase == rt::TouchPhase::Began && !touch.isOn(*_panel)) close();
    });
}

void AutoCompleteInput::suggest() {
    _suggestions.clear();
    for (const std::string& choice : _choices)
        if (!text().empty() && choice != text() && contains(choice, text())) _suggestions.push_back(choice);
    if (_suggestions.empty()) return close();

    const rt::Rect own = globalBounds();
    const float rows = float(std::min(_suggestions.size(), MOST_ROWS)) * rt::ListRow::HEIGHT;
    const float padding = rt::Theme::current().padding;
    const rt::Rect box{0, 0, std::max(own.width, 300.f), rows + 2 * padding};
    _panel->setSize(box.width, box.height);
    _panel->setPosition(own.x, own.bottom());
    _panel->childAt(0).setSize(box.width, box.height);
    _list->setPosition(padding, padding);
    _list->setSize(box.width - 2 * padding, rows);
    _list->setCount(int(_suggestions.size()));
    _list->refresh();
    if (!_panel->parent()) rt::PopupLayer::current().addPopUp(_panel);
}

void AutoCompleteInput::take(int index) {
    setFocus();
    setText(_suggestions[std::size_t(index)]);
    clearFocus();
    close();
}

void AutoCompleteInput::close() {
    _panel->removeFromParent();
}

}  // namespace game

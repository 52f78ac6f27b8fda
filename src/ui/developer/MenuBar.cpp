#include "ui/developer/MenuBar.h"

#include "data/StringUtil.h"
#include "runtime/Runtime.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Stage.h"
#include "runtime/touch/Input.h"
#include "ui/developer/PlumageUIUtil.h"
#include "ui/developer/Shortcuts.h"

namespace game {
namespace {

constexpr float SUBMENU_DROP = 74;  // distance from the bar's top

}  // namespace

class MenuBar::Submenu : public rt::Container {
public:
    rt::Quad& ground = add<rt::Quad>(1.f, 1.f, 0x000000);
    rt::Group& entries = add<rt::Group>(rt::Arrangement{rt::Arrangement::Vertical});

    void fit() {
        const float widest = entries.width();
        for (const auto& entry : entries.children()) entry->setWidth(widest);
        ground.setSize(widest, entries.height());
    }
};

void MenuBar::build() {
    Group::build();
    on(*this, rt::ADDED_TO_STAGE, [this] {
        _whileOnStage.on(rt::runtime().stage(), rt::TOUCH,
                         [this](const rt::Touch& touch) { onStageTouch(touch); });
    });
    on(*this, rt::REMOVED_FROM_STAGE, [this] {
        _whileOnStage.end();
        closeMenus();
    });
}

void MenuBar::ending() {
    closeMenus();
    Group::ending();
}

rt::Ref<rt::Button> MenuBar::makeEntry(const Entry& entry) {
    const auto button = PlumageUIUtil::buttonWithLabel(entry.text);
    if (entry.action) tap(button.get(), entry.action);
    if (entry.height > 0) button->setHeight(entry.height);
    button->setAlpha(entry.visible ? 1 : 0);
    button->setTouchable(entry.visible);
    return button;
}

rt::Button& MenuBar::addTopLevelChild(Entry entry) {
    rt::Button& button = addChild(makeEntry(entry));
    if (!entry.action)
        on(button, rt::TRIGGERED,
           [this](rt::Event& event) { toggle(*static_cast<rt::Button*>(event.target)); });
    addShortcuts(entry.shortcuts, button);
    return button;
}

rt::Button& MenuBar::addChildTo(int topLevelIndex, Entry entry) {
    rt::Ref<Submenu>& submenu = _submenus[&childAt(topLevelIndex)];
    if (!submenu) submenu = rt::make<Submenu>();
    rt::Button& button = submenu->entries.addChild(makeEntry(entry));
    addShortcuts(entry.shortcuts, button);
    return button;
}

void MenuBar::addShortcuts(std::string_view keys, rt::Button& button) {
    if (keys.empty()) return;
    Shortcuts::init();
    for (const auto& key : rt::StringUtil::split(keys, ','))
        Shortcuts::add(scope(), key, [entry = rt::Weak(button)] {
            entry.with([](rt::Button& it) { it.send(rt::TRIGGERED); });
        });
}

void MenuBar::toggle(const rt::DisplayObject& topLevelEntry) {
    const auto found = _submenus.find(&topLevelEntry);
    if (found == _submenus.end() || !parent()) return;
    Submenu& submenu = *found->second;
    const bool wasOpen = submenu.parent();
    closeMenus();
    if (wasOpen) return;

    validate();
    parent()->addChild(submenu);
    submenu.fit();
    submenu.setScale(scale());
    submenu.setPosition(localTo(*parent(), {topLevelEntry.x(), SUBMENU_DROP}));
}

void MenuBar::closeMenus() {
    for (const auto& [entry, submenu] : _submenus) submenu->removeFromParent();
}

void MenuBar::onStageTouch(const rt::Touch& touch) {
    if (touch.phase != rt::TouchPhase::Began) return;
    rt::Ref<rt::DisplayObject> chosen;
    for (const auto& [topLevelEntry, submenu] : _submenus) {
        if (touch.isOn(*topLevelEntry)) return;
        if (touch.isOn(submenu->entries)) chosen = rt::Ref(touch.target);
    }
    // An entry acts when it is touched; lifting the finger must not trigger it again.
    if (chosen) rt::runtime().input().capture(touch.id, *this);
    closeMenus();
    if (chosen) chosen->send(rt::TRIGGERED);
}

}  // namespace game

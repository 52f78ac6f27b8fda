// The three sections of the bottom popup. Each builds its panel only when it is shown.
#pragma once
#include "features/hub/bottom/BottomHUDPopupInterfaceElements.h"
#include "runtime/display/Container.h"

namespace game {

class MysteryBoxPanel;
class QuestsPanel;

// A tab. Its child "off" is shown while another tab is selected.
class BottomHUDPopupButton : public rt::Object {
public:
    BottomHUDPopupButton(ContainerButton& button, rt::Action show)
        : _button(button), _show(std::move(show)) {}

    void onButtonClicked();
    std::string id;

private:
    void build() override;
    void lookOff(bool);

    ContainerButton& _button;
    rt::Action _show;
};

class BottomHUDPopupSection : public rt::Object {
public:
    BottomHUDPopupSection(rt::Container& sprite, BottomHUDPopupInterfaceElements& frame)
        : _sprite(sprite), _frame(frame) {}

    void initButton(std::string_view buttonName);  // does nothing if the layout has no such tab
    BottomHUDPopupButton* button() const { return _button.get(); }
    void open();  // selects its tab, if it has one

    virtual void showPanel() = 0;
    virtual void hidePanel();
    virtual void sectionFTUE() {}

protected:
    void build() override;
    void takeTheFrame(std::string_view sectionId, std::string_view titleKey, std::string_view clickId);

    // Shows this panel in place of the section's previous one.
    template <class Panel> Panel& place(rt::Ref<Panel> panel) {
        setPanel(*panel);
        return *panel;
    }

    rt::Container& _sprite;
    BottomHUDPopupInterfaceElements& _frame;
    rt::DisplayObject* _panel = nullptr;

private:
    void setPanel(rt::DisplayObject&);

    rt::Ref<BottomHUDPopupButton> _button;
};

class BottomHUDPopupCollectionsSection : public BottomHUDPopupSection {
public:
    using BottomHUDPopupSection::BottomHUDPopupSection;
    void showPanel() override;
};

class BottomHUDPopupQuestsSection : public BottomHUDPopupSection {
public:
    using BottomHUDPopupSection::BottomHUDPopupSection;
    void showPanel() override;

private:
    QuestsPanel* _quests = nullptr;
};

// This section also handles the popup's close button, whichever section is shown.
class BottomHUDPopupMysteryBoxesSection : public BottomHUDPopupSection {
public:
    using BottomHUDPopupSection::BottomHUDPopupSection;
    void showPanel() override;
    void hidePanel() override;

private:
    void build() override;
    void onCloseRequest();
    void onReturn();

    MysteryBoxPanel* _boxes = nullptr;
};

}  // namespace game

#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

// A tab of the bottom bar. A subclass decides when its notification mark shows.
class MainMapBottomButton : public UIBuilderUIElement {
public:
    const std::string& screenId() const { return _screenId; }
    ContainerButton& icon() const { return *_button; }  // the part that grows while its page is shown
    void clearNotifications() { _notificationContainer->setVisible(false); }

protected:
    MainMapBottomButton(std::string_view screenId, std::string_view layoutName)
        : UIBuilderUIElement("MainMapBottomButton", layoutName, Scaling::ToParent), _screenId(screenId) {}

    void bind(rt::Binder&) override;
    virtual void init() { setNotificationIcon(); }
    virtual void setNotificationIcon() {}
    virtual void onTriggered();

    std::string _currentScreen;  // the id of the page that is shown
    rt::Container* _notificationContainer = nullptr;
    rt::TextField* _pearlText = nullptr;
    rt::Image* _notificationIcon = nullptr;

private:
    void build() override;
    void onNewScreenReady(std::string_view shown);

    std::string _screenId;
    bool _active = true;
    ContainerButton* _button = nullptr;
};

class MainMapDioramaButton : public MainMapBottomButton {
public:
    explicit MainMapDioramaButton(std::string_view screenId)
        : MainMapBottomButton(screenId, "main_map_diorama_button") {}

private:
    void setNotificationIcon() override { clearNotifications(); }
};

}  // namespace game

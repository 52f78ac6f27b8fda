#pragma once
#include "features/pages/IMainMapScreen.h"
#include "features/pages/bars/MainMapBottomButton.h"

namespace game {

class IStoreBackground;

// The store as a page of the hub: an awning, and below it one list or two tabs.
class StoreScreen : public IMainMapScreen {
public:
    static constexpr rt::Name NAME = "StoreScreen";
    StoreScreen() : IMainMapScreen(NAME, "store_page") {}

    void init() override;
    rt::Ref<rt::DisplayObject> getBackground(float width, float height) override;
    void postInit(MainMapTopElement&, MainMapBottomElement&) override;
    void windowResized() override;
    void enabled(bool isThePageShown) override;
    std::string_view getScreenId() const override { return "store"; }

private:
    void bind(rt::Binder&) override;
    static void checkNetwork();

    IStoreBackground* _background = nullptr;
    rt::Container* _shelves = nullptr;
    rt::Image* _awning = nullptr;
    rt::DisplayObject *_topBar = nullptr, *_bottomBar = nullptr;
    rt::Handle _watchingNetwork;
};

// The store's tab. It shows a mark at each start and for each new sale, until it is tapped.
class MainMapStoreButton : public MainMapBottomButton {
public:
    explicit MainMapStoreButton(std::string_view screenId)
        : MainMapBottomButton(screenId, "main_map_store_button") {}

private:
    void init() override;
    void setNotificationIcon() override;
    void onTriggered() override;
};

}  // namespace game

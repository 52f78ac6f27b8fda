#pragma once
#include "features/store/page/StorePanel.h"

namespace game {

class IStoreBackground {
public:
    virtual void setOnScreen(float top, float width, float height) = 0;  // called again as the window changes
    virtual rt::DisplayObject& layout() = 0;
    virtual void addListeners() = 0;
    virtual void removeListeners() = 0;
    virtual void setShown(bool) = 0;

protected:
    ~IStoreBackground() = default;
};

// Owns the page's list. One tap on a row can change what is for sale several times, while the row's own code
// is still running. So a change only marks the list as outdated. The list is rebuilt in the next frame or, if
// the page is hidden, just before the page is shown.
class AbstractStoreBackground : public UIBuilderUIElement, public IStoreBackground {
public:
    rt::DisplayObject& layout() override { return *this; }
    void addListeners() override;
    void removeListeners() override { _listeners.end(); }
    void setShown(bool) override;

protected:
    static constexpr float SPACE_ABOVE = 50, SPACE_BELOW = 90;

    AbstractStoreBackground(rt::Name name, std::string_view layoutName)
        : UIBuilderUIElement(name, layoutName, Scaling::ToParent) {}

    void bind(rt::Binder&) override;
    void build() override;
    virtual void onTabChange(int minValue, StorePanel::Target) = 0;
    virtual void onTutorial(bool active);
    virtual void rebuild();
    void markStale();

    rt::ScrollContainer* _scrollContainer = nullptr;
    rt::Container* _storeContainer = nullptr;
    rt::Ref<StorePanel> _currentPanel;
    rt::Scope _listeners{*this};

private:
    void rebuildIfStale();
    void rebuildInSight();

    rt::Container* _elementsContainer = nullptr;
    bool _isShown = false, _isStale = false;
};

class TabbedStoreBackground : public AbstractStoreBackground {
public:
    TabbedStoreBackground() : AbstractStoreBackground("TabbedStoreBackground", "store_screen") {}

    void setOnScreen(float top, float width, float height) override;
    void addListeners() override;

private:
    struct Tab {
        ContainerButton* button = nullptr;
        rt::Container *title = nullptr, *content = nullptr;
        rt::Image *frame = nullptr, *pattern = nullptr;
        rt::Ref<StorePanel> panel;
    };

    void bind(rt::Binder&) override;
    void build() override;
    void onTabChange(int minValue, StorePanel::Target) override;
    void changePanel(int minValue, StorePanel::Target);
    void onTutorial(bool active) override;
    void rebuild() override;

    Tab _coins, _uranium;
    rt::Container* _storeTitleContainer = nullptr;
    rt::TextField *_coinsTextActive = nullptr, *_coinsTextInactive = nullptr;
    bool _ftueActive = false;
};

class ExpandedStoreBackground : public AbstractStoreBackground {
public:
    ExpandedStoreBackground() : AbstractStoreBackground("ExpandedStoreBackground", "store_background") {}

    void setOnScreen(float top, float width, float height) override;

private:
    void onTabChange(int minValue, StorePanel::Target target) override {
        _currentPanel->scrollTo(minValue, target);
    }
    void rebuild() override;

    bool _hasRows = false;
};

}  // namespace game

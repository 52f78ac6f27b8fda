#pragma once
#include "features/pages/IMainMapScreen.h"
#include "runtime/controls/PageContainer.h"

namespace game {

// The hub's pager. A swipe or "changeCurrentScreen" turns the page. The pager tells each page whether it is
// shown, and sends "newScreenReady" when it stops at a page. "screenBlock" freezes it.
class MainMapScreenScroller : public rt::Container {
public:
    static constexpr double ANIMATION_TIME = 0.5;

    void resize(rt::Size);
    void addScreenToScroller(IMainMapScreen&);
    void addEventListeners();

    IMainMapScreen* currentScreen() const;
    std::optional<int> indexOf(std::string_view screenId) const;
    void goToIndexPosition(int index);
    void goToIndexPositionInstantly(int index) { _scrollContainer.scrollToPage(index); }

private:
    struct Slot {
        IMainMapScreen& page;
        rt::Container &behind, &edges;
    };

    void fit(const Slot&);
    void onMapReady();
    void settle();
    void onChangeScreen(const std::string& screenId);
    void onScrollStart();
    void onScrollEnd();
    void setStopped(bool);

    rt::PageContainer& _scrollContainer = add<rt::PageContainer>();
    std::vector<Slot> _slots;
    int _currentIndex = 2;
    bool _stopped = false;
    bool _endIsOwed = false;  // the end of a scroll must still be announced
    rt::Scope _listening{*this};
};

}  // namespace game

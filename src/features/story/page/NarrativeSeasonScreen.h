#pragma once
#include "ui/UIBuilderUIElement.h"

namespace rt {
class ScrollContainer;
}

namespace game {

class NarrativeScreen;
class NarrativeSeasonElement;

// The content of the story page: the regular seasons under one tab, the seasonal ones under the other.
class NarrativeSeasonScreen : public UIBuilderUIElement {
public:
    explicit NarrativeSeasonScreen(NarrativeScreen& page)
        : UIBuilderUIElement("NarrativeSeasonScreen", "narrative_season_selection_popup", Scaling::ToParent),
          _page(page) {}

    void init();
    void openRegularSeason(int id);  // opens the season's cover; no effect if the season is not listed

private:
    struct Tab {
        rt::Container* container = nullptr;
        ContainerButton *button = nullptr, *help = nullptr;
        rt::DisplayObject* chosen = nullptr;  // visible only while the tab is in front
        rt::ScrollContainer* list = nullptr;
        std::vector<NarrativeSeasonElement*> entries;
    };

    void bind(rt::Binder&) override;
    void listen();
    void showTab(Tab&);
    void showComingSoon();
    void buildRegularList();
    void buildSeasonalList();
    void add(Tab&, rt::Ref<NarrativeSeasonElement>);
    NarrativeSeasonElement* currentSeasonalEntry() const;  // null if no seasonal season can be played

    NarrativeScreen& _page;
    Tab _normal, _special;
    rt::Container *_popupContainer = nullptr, *_comingSoonContainer = nullptr;
    rt::TextField *_comingSoon = nullptr, *_comingSoonMessage = nullptr;
    rt::DisplayObject* _popupPosition = nullptr;
};

}  // namespace game

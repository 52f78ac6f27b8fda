#pragma once
#include "features/events/EventDef.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

// On the popup after a win: shows the bars of the running events one after the other, at most one of each
// kind. Its origin is its middle.
class CiclingEventsElement : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "CiclingEventsElement";
    explicit CiclingEventsElement(EventList activeEvents)
        : UIBuilderUIElement(NAME, "cicling_events_element", Scaling::ToParent),
          _events(std::move(activeEvents)) {}

    bool isActive() const { return !_bars.empty(); }
    void init();  // starts the animation

private:
    enum Kind { Streak, Trail, KeyTrail, Collection, Versus, Cup, KINDS };
    struct Bar {
        rt::Container* view;
        float x, width;
        std::optional<int> percent;  // none for a row of nodes
    };

    void bind(rt::Binder&) override;
    void build() override;
    static std::optional<Kind> kindOf(const EventDef&);
    void addBar(Kind, const EventDef&);
    void showTiers(Kind, rt::Container& bar, const EventDef&) const;
    void showNodes(rt::Container& bar, const EventDef&) const;
    int showCup(rt::Container& bar, const EventDef&, const EventLeaderboardModule&) const;
    void show();
    void uncover(rt::Container& fill, double share);
    void next();

    EventList _events;  // cleared once the bars are built
    std::vector<Bar> _bars;
    std::size_t _current = 0;
    double _barSeconds = 2, _slideSeconds = 0.5, _fadeInSeconds = 0.5, _fadeOutSeconds = 0.08;
    std::array<rt::Container*, KINDS> _views{};
    rt::Image *_collectionIcon = nullptr, *_pvpIcon = nullptr;
    rt::TextField* _dizzyOffGoal = nullptr;
};

}  // namespace game

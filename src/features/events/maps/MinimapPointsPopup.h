#pragma once
#include "features/events/maps/EventMapPopup.h"

namespace game {

// Shows the saved points on a bar with the goals, and the button that starts a run.
class MinimapPointsPopup : public EventMapPopup {
public:
    static constexpr rt::Name NAME = "MinimapPointsPopup";
    explicit MinimapPointsPopup(const EventDef&);

    void onExit() override;

private:
    void bind(rt::Binder&) override;
    void init() override;
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override {
        return BaseUIBuilderPopup::OverlayFactoryWithAlpha();
    }
    void showBar(double points, std::size_t reached);
    void showGoals(std::size_t reached);
    rt::Container& indicator(std::size_t goal) const;
    void onStart();

    ContainerButton *_buttonStart = nullptr, *_helpButton = nullptr;
    rt::TextField* _pointsText = nullptr;
    rt::DisplayObject* _pointsBar = nullptr;
    rt::Container *_prizes = nullptr, *_indicators = nullptr;
};

}  // namespace game

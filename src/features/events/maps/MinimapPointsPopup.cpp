#include "features/events/maps/MinimapPointsPopup.h"

#include "features/events/maps/MinimapEventLevelFlowManager.h"

namespace game {
namespace {

const PopupClasses::Entry ENTRY{MinimapPointsPopup::NAME, EventPopup::named<MinimapPointsPopup>};

}  // namespace

MinimapPointsPopup::MinimapPointsPopup(const EventDef& event)
    : EventMapPopup(NAME, event.minimap ? event.minimap->dispLayout : "", event, BackKey::Ignored) {}

void MinimapPointsPopup::bind(rt::Binder& b) {
    EventMapPopup::bind(b);
    b.need("buttonStart", _buttonStart);
    b.need("helpButton", _helpButton);
    b.need("pointsText", _pointsText);
    b.need("pointsBar", _pointsBar);
    b.need("prizes", _prizes);
    b.need("indicators", _indicators);
}

void MinimapPointsPopup::init() {
    flow().startFlow();
    EventMapPopup::init();
    tap(_button_close, [this] { onExit(); });
    tap(_buttonStart, [this] { onStart(); });
    tap(_helpButton, [this] { showHelp(); });
    exitWhenItExpires();

    const UserEventProgressVO progress = _event.progress();
    _pointsText->setText(rt::numberToText(progress.count));
    showBar(progress.count, progress.completedGoals.size());
    showGoals(progress.completedGoals.size());
}

rt::Container& MinimapPointsPopup::indicator(std::size_t goal) const {
    return part<rt::Container>(*_indicators, std::string("indicator").append(std::to_string(goal)));
}

// The goals' marks on the bar are not spaced by their points, so this interpolates between two marks.
void MinimapPointsPopup::showBar(double points, std::size_t reached) {
    const std::vector<EventGoalDef>& goals = _event.getGoals();
    if (reached >= goals.size()) return;
    const double from = reached > 0 ? goals[reached - 1].amount : 0;
    const double share = std::clamp((points - from) / std::max(goals[reached].amount - from, 1.0), 0.0, 1.0);
    const float end = std::lerp(reached > 0 ? indicator(reached - 1).x() : _pointsBar->x(),
                                indicator(reached).x(), float(share));
    _pointsBar->setWidth(end - _pointsBar->x());
    _pointsBar->setVisible(points > 0);
}

void MinimapPointsPopup::showGoals(std::size_t reached) {
    for (std::size_t i = 0; i < _event.getGoals().size(); ++i) {
        auto& prize = part<ContainerButton>(*_prizes, std::string("prize").append(std::to_string(i)));
        prize.setAlpha(i > reached ? 0.5f : 1);
        tap(&prize, [this, place = _prizes->indexOf(prize)] { showRewardInfo(place); });
        indicator(i).setVisible(i <= reached);
        part<rt::TextField>(indicator(i), "amount").setText(std::to_string(_event.getGoals()[i].amount));
    }
}

void MinimapPointsPopup::onStart() {
    if (lacksAHeartFor(_event, guarded([this] { onStart(); }))) return;
    closePopUp();
    flow().playLevel();
}

void MinimapPointsPopup::onExit() {
    if (isClosing()) return;
    closePopUp();
    leaveFlow();
}

}  // namespace game

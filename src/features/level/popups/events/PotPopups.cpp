#include "features/level/popups/events/PotPopups.h"

#include "features/events/EventClock.h"
#include "features/events/EventManager.h"
#include "features/events/contests/CollectorFlowManager.h"
#include "features/events/maps/PointsEventLevelFlowManager.h"
#include "features/rewards/FirstTryWinManager.h"
#include "services/bus/NotificationType.h"
#include "services/player/User.h"
#include "services/sound/Sounds.h"
#include "ui/images/CompositeImageElement.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

constexpr double STEP_SECONDS = 0.3, BUBBLE_SECONDS = 0.4;

template <class Popup> rt::Ref<BaseUIBuilderPopup> makeFrom(const PopupContext& context) {
    const EventDef* event = Singleton::eventManager().getEvent(context.eventId);
    LevelResult result = LevelCompletedBasePopup::resultOf(context);
    if (!event || !event->pointCollector) return rt::make<LevelCompletedBasePopup>(std::move(result));
    return rt::make<Popup>(std::move(result), context.eventId);
}

const PopupClasses::Entry ENTRIES[] = {{CollectorWinPopup::NAME, makeFrom<CollectorWinPopup>},
                                       {PointsEventWinPopup::NAME, makeFrom<PointsEventWinPopup>}};

bool isFull(const EventDef& event) {
    return event.pointCollector->totalPoints >= event.pointCollector->pointsMaxCap();
}

PointsEventLevelFlowManager& pointsFlowOf(const EventDef& event) {
    return Singleton::eventManager().pointsEventLevelFlowManager(event);
}

void markProgressAsShown(const EventDef& event) {
    UserEventProgressVO::edit(event.id, [](auto& saved) { saved.previousProgress = saved.currentProgress; });
}

}  // namespace

// ---- the high rollers ----

CollectorWinPopup::CollectorWinPopup(LevelResult result, std::string eventId)
    : EventLevelCompletedPopup(std::move(result), std::move(eventId), "highRollers_revamp_popup", NAME) {
    if (!Singleton::firstTryWinManager().enabled())
        _layoutName = event()->layoutOf(isFull(*event()) ? "complete_final" : "complete", _layoutName);
}

void CollectorWinPopup::bind(rt::Binder& b) {
    EventLevelCompletedPopup::bind(b);
    b.need("button_next", _button_next);
    b.need("betButton", _betButton);
    b.need("coinAmount", _coinAmount);
    b.need("totalCoins", _totalCoins);
    b.need("descText", _descText);
    b.need("backgroundFrame", _backgroundFrame);
    b.maybe("helpButton", _helpButton);
    b.maybe("leaderboardButton", _leaderboardButton);
}

void CollectorWinPopup::init() {
    EventLevelCompletedPopup::init();
    if (_text_header && Singleton::user().isUserAtEOC())  // levels after the end of the map have no numbers
        _text_header->setText(localized(event()->title));
    if (isFull(*event())) showFullPot();
    _coinAmount->setText(std::to_string(event()->pointCollector->pointsAccumulated));
    _totalCoins->setText(std::to_string(event()->progress().pointsCollected));
    tap(_betButton, [this] { onBet(); });
    tap(_helpButton, [this] { NamedPopups::display("EventHelpPopup", {.eventId = _eventId}); });
    tap(_leaderboardButton, [this] { NamedPopups::display("PvpLeaderboardPopup", {.eventId = _eventId}); });
}

void CollectorWinPopup::showFullPot() {
    _betButton->setVisible(false);
    _button_next->setX(_backgroundFrame->bounds().center().x);
    _descText->setText(localized("event_highrollers_levelwindesc_final"));
    if (_leaderboardButton && !Singleton::firstTryWinManager().enabled())
        _leaderboardButton->setVisible(false);
}

// Other events may count this level too, but the timer must show this event's time.
void CollectorWinPopup::checkEvents() {
    startEventTimer(event(), _timerText);
    if (!_image) return;
    const std::string picture = event()->getPopup("complete").value_or(EventPopupDef{}).image;
    const bool hasOwn = !picture.empty() && !Singleton::firstTryWinManager().enabled();
    _image->setTexture(texture(hasOwn ? picture : "event_header_showboat"), rt::Image::Fit::KeepSize);
}

bool CollectorWinPopup::choose(std::string_view click) {
    if (isBusy() || std::exchange(_chosen, true)) return false;
    const EventPointCollectorDef& pot = *event()->pointCollector;
    trackClick(click, rt::Value::object({{"tier", pot.tierId}, {"score", pot.pointsAccumulated}}));
    return true;
}

void CollectorWinPopup::onNextButton() {
    if (!choose("bank")) return;
    Singleton::eventManager().collectorFlowManager(*event()).saveFlow();
    bus().send(NotificationType::BACK_TO_MAP);
    closePopUp();
}

// Risks the pot, and offers the next level: at once, or after the return home if `FirstTryWinConfig` is off
// or the player has won every level.
void CollectorWinPopup::onBet() {
    if (!choose("let_it_ride")) return;
    CollectorFlowManager& flow = Singleton::eventManager().collectorFlowManager(*event());
    flow.betFlow();
    if (Singleton::firstTryWinManager().enabled() && !Singleton::user().isUserAtEOC()) {
        beginLeaving();
        ClassicLevelPopup::closePopUp();
        return flow.playFlow();
    }
    flow.playFlowAtHome();
    bus().send(NotificationType::BACK_TO_MAP);
    closePopUp();
}

// ---- the fireflies ----

PointsEventWinPopup::PointsEventWinPopup(LevelResult result, std::string eventId)
    : EventLevelCompletedPopup(std::move(result), std::move(eventId), "points_event_win_popup", NAME) {
    const EventDef& jar = *event();
    const double total = jar.pointCollector->totalPoints + jar.progress().count;
    const bool isFinal = isFull(jar) || EventClock::isOver(jar) ||
                         (!jar.getGoals().empty() && total >= jar.getGoals().back().amount);
    _layoutName = isFinal ? jar.layoutOf("complete_final", "points_event_win_final_popup")
                          : jar.layoutOf("complete", _layoutName);
}

void PointsEventWinPopup::build() {
    EventLevelCompletedPopup::build();
    pointsFlowOf(*event()).setLevelPLayed(_levelDef.numericId);
}

void PointsEventWinPopup::bind(rt::Binder& b) {
    EventLevelCompletedPopup::bind(b);
    b.need("pointsText", _pointsText);
    b.need("pointsBar", _pointsBar);
    b.need("indicators", _indicators);
    b.need("prizes", _prizes);
    b.need("collectBox", _collectBox);
    b.need("collectText", _collectText);
    b.need("collectDna", _collectDna);
    b.need("barDna", _barDna);
    b.maybe("button_double", _button_double);
    b.maybe("doubleText", _doubleText);
    b.maybe("speechboxCollect", _speechboxCollect);
    b.maybe("speechboxDouble", _speechboxDouble);
    b.maybe("helpButton", _helpButton);
    b.maybe("compositeImage", _compositeImage);
}

void PointsEventWinPopup::init() {
    EventLevelCompletedPopup::init();
    tap(_button_double, [this] { onDouble(); });
    tap(_helpButton, [this] { NamedPopups::display("EventHelpPopup", {.eventId = _eventId}); });

    const EventDef& jar = *event();
    const UserEventProgressVO saved = jar.progress();
    const int pot = jar.pointCollector->totalPoints;
    const std::size_t reached = saved.completedGoals.size();
    std::size_t reachedAfterwards = reached;
    for (std::size_t i = 0; i < jar.getGoals().size(); ++i)
        if (saved.count + pot >= jar.getGoals()[i].amount) reachedAfterwards = i + 1;

    _fullBarScale = _pointsBar->scaleX();
    _fullBarWidth = _pointsBar->width();
    _pointsBar->setScaleX(barScaleAt(jar, saved.count, reached));
    _newBarScale = barScaleAt(jar, saved.count + pot, reachedAfterwards);
    _pointsText->setText(rt::numberToText(saved.count));
    _collectText->setText(std::to_string(pot));
    if (_doubleText) _doubleText->setText(rt::numberToText(pot * jar.pointCollector->pointsMultiplier));
    for (rt::DisplayObject* bubble : {_speechboxCollect, _speechboxDouble})
        if (bubble) bubble->setScale(0.01f);
    showGoals(jar, reached);
    showJar(jar, reached);
    UserEventProgressVO::edit(_eventId, [](auto& progress) { progress.previousProgress = -1; });
}

// The goals' marks on the bar are not spaced by their points, so this interpolates between two marks.
float PointsEventWinPopup::barScaleAt(const EventDef& jar, double points, std::size_t reached) const {
    const std::vector<EventGoalDef>& goals = jar.getGoals();
    const auto indicator = [this](std::size_t goal) {
        return _indicators->childByName("indicator" + std::to_string(goal));
    };
    if (reached >= goals.size() || !indicator(reached)) return _fullBarScale;
    const double from = reached > 0 ? goals[reached - 1].amount : 0;
    const double share = (points - from) / std::max(goals[reached].amount - from, 1.0);
    const float x = std::lerp(reached > 0 ? indicator(reached - 1)->x() : _pointsBar->x(),
                              indicator(reached)->x(), float(share));
    return std::clamp((x - _pointsBar->x()) / _fullBarWidth, 0.f, 1.f) * _fullBarScale;
}

void PointsEventWinPopup::showGoals(const EventDef& jar, std::size_t reached) {
    for (std::size_t i = 0; i < jar.getGoals().size(); ++i) {
        const EventGoalDef& goal = jar.getGoals()[i];
        if (auto* prize = _prizes->childByName<ContainerButton>("prize" + std::to_string(i))) {
            prize->setAlpha(i > reached ? 0.5f : 1);
            tap(prize, [this, i, goalId = goal.id] {
                NamedPopups::display("EventRewardInfoPopup",
                                     {.eventId = _eventId, .goalId = goalId, .amount = int(i)});
            });
        }
        if (auto* indicator = _indicators->childByName<rt::Container>("indicator" + std::to_string(i))) {
            indicator->setVisible(i <= reached);
            part<rt::TextField>(*indicator, "amount").setText(std::to_string(goal.amount));
        }
    }
}

void PointsEventWinPopup::showJar(const EventDef& jar, std::size_t reached) {
    const std::string layout = jar.getPopup("complete").value_or(EventPopupDef{}).compositeImageLayout;
    if (!_compositeImage || layout.empty()) return;
    const rt::Rect frame = _compositeImage->localBounds();
    auto& picture = _compositeImage->add<CompositeImageElement>(layout);
    picture.setSize(frame.width, frame.height);
    picture.alignPivot();
    picture.setPosition(frame.center());
    for (std::size_t i = 0; i < picture.images().size(); ++i) picture.images()[i]->setVisible(i <= reached);
}

void PointsEventWinPopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    EventLevelCompletedPopup::onDisplayPopUpTweenComplete(std::move(shown));
    for (rt::DisplayObject* bubble : {_speechboxCollect, _speechboxDouble})
        if (bubble) tween(*bubble, BUBBLE_SECONDS).scale(1).alpha(1).ease(rt::ease::Linear);
}

// Saves the points first. The animation that follows only shows the result.
void PointsEventWinPopup::onNextButton() {
    if (_step != Step::Choosing) return;
    _step = Step::Collecting;
    const int pot = event()->pointCollector->totalPoints;
    const double banked = event()->progress().count;
    UserEventProgressVO::edit(_eventId, [pot](UserEventProgressVO& saved) {
        saved.count += pot;
        // `pointsCollected` is `count` plus the points that the player may still lose. Now there are none.
        saved.pointsCollected = int(saved.count);
        saved.currentProgress = -1;
        saved.collectorTotalPoints = 0;
    });
    event()->pointCollector->resetPointsAmount();

    setTouchable(false);
    _collectText->setVisible(false);
    flyPoints(pot);
    tween(*_collectBox, STEP_SECONDS).alpha(0).scale(0.1f).ease(rt::ease::Linear);
    tween(*_pointsBar, 3 * STEP_SECONDS)
        .to(rt::Property::ScaleX, _newBarScale)
        .delay(STEP_SECONDS)
        .ease(rt::ease::Linear);
    tween(3 * STEP_SECONDS)
        .count(banked, banked + pot,
               [this](double points) { _pointsText->setText(std::to_string(int(points))); })
        .delay(STEP_SECONDS)
        .ease(rt::ease::QuadOut);
    after(6 * STEP_SECONDS, [this] { onExit(); });
}

void PointsEventWinPopup::flyPoints(int pot) {
    const rt::Rect from = _collectDna->boundsIn(*_sprite), to = _barDna->boundsIn(*_sprite);
    for (int number = 1; number <= (pot < 3 ? 1 : 3); ++number) {
        auto& point = _sprite->add<rt::Image>(_collectDna->texture());
        point.setSize(from.width, from.height);
        point.setPosition(from.origin());
        tween(point, STEP_SECONDS)
            .position(to.origin())
            .scale(point.scaleX() * to.width / from.width)
            .delay(number * STEP_SECONDS)
            .ease(rt::ease::CubicInOut)
            .then([this] { playSound(Sounds::SOUND_STAR_LEVELCOMPLETE_01); });
    }
}

void PointsEventWinPopup::onDouble() {
    if (_step != Step::Choosing) return;
    moveOn([](const EventDef& jar) {
        pointsFlowOf(jar).doubleDown();
        markProgressAsShown(jar);
    });
}

void PointsEventWinPopup::onExit() {
    const bool collected = _step == Step::Collecting;
    moveOn([](const EventDef& jar) { pointsFlowOf(jar).progressFlow(); });
    if (collected) markProgressAsShown(*event());
}

// Calls `step`, which leads on from this level, and closes the popup. Only the first call has an effect.
void PointsEventWinPopup::moveOn(void (*step)(const EventDef&)) {
    if (std::exchange(_step, Step::Done) == Step::Done) return;
    _ignoreExit = true;
    step(*event());
    closePopUp();
}

}  // namespace game

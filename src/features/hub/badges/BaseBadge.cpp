#include "features/hub/badges/BaseBadge.h"

#include "features/hub/badges/BadgeBehaviours.h"
#include "features/pages/MainMapConfigVO.h"
#include "runtime/Runtime.h"
#include "services/analytics/TrackingManager.h"
#include "services/texts/TimeFormat.h"
#include "ui/time/AbstractTimerUtil.h"

namespace game {

Config<BadgesConfigVO> BadgesConfigVO::get() {
    return BootstrapConfig::getConfig<BadgesConfigVO>(ConfigsNames::BADGES_CONFIG);
}

const rt::FieldList& BadgesConfigVO::fields() {
    static const rt::FieldList list{{"badges", &BadgesConfigVO::badges}};
    return list;
}

rt::Color BadgesConfigVO::colorOf(std::string_view colorType) const {
    const rt::Value& color = badges[badges.has(colorType) ? colorType : "default"]["color"];
    if (color.text().starts_with("0x")) return rt::Color(std::strtoul(color.toString().c_str(), nullptr, 16));
    return rt::Color(color.toInt64(rt::WHITE));
}

// ---- the tile ----

BaseBadge::BaseBadge(std::string_view id, rt::Ref<BadgesScheduler> scheduler)
    : IBadge("Badge", "badge_element", Scaling::ToParent), _id(id), _badgesScheduler(std::move(scheduler)) {}

void BaseBadge::bind(rt::Binder& b) {
    IBadge::bind(b);
    b.need("fullBadge", _fullBadge);
    b.need("badgeImages", _badgeImages);
    b.need("timerContainer", _timerContainer);
    b.need("timerText", _timerText);
    b.need("redTimer", _redTimer);
    b.need("completedLayout", _completedLayout);
    b.need("tinteableBackground", _tinteableBackground);
    b.need("tinteableBackgroundBase", _tinteableBackgroundBase);
    b.need("specialBackBurst", _specialBackBurst);
    b.need("specialParticlesAnim", _specialParticlesAnim);
    b.need("notification", _notification);
    b.need("checkMark", _checkMark);
}

void BaseBadge::build() {
    IBadge::build();
    setName(_id + "Badge");
    _badgeAnimator = rt::make<BadgesAnimator>(*_fullBadge);
    _redTimer->setVisible(false);
    _timerContainer->setVisible(false);
}

void BaseBadge::init() {
    setImage();
    initListeners();
    tintBackground();
    hideImages();
    initMarks();
}

void BaseBadge::initMarks() {
    _notification->setScale(1);
    _checkMark->setScale(1);
    turnOffMarks();
}

void BaseBadge::initListeners() {
    tap(_fullBadge, [this] { onBadgeClicked(); });
}

void BaseBadge::setImage() {
    for (const rt::Ref<rt::DisplayObject>& picture : _badgeImages->children()) picture->setVisible(false);
}

rt::DisplayObject& BaseBadge::showImage(std::string_view child) {
    rt::DisplayObject& picture = part(*_badgeImages, child);
    picture.setVisible(true);
    return picture;
}

void BaseBadge::replacePlaceholder(rt::Ref<rt::DisplayObject> picture) {
    rt::DisplayObject& placeholder = part(*_badgeImages, "EventPlaceholder");
    const rt::Rect place = placeholder.bounds();
    picture->alignPivot();
    picture->setScale(place.width / std::max({picture->width(), picture->height(), 1.f}));
    picture->setPosition(place.center());
    _badgeImages->addChildAt(picture, _badgeImages->indexOf(placeholder));
    placeholder.dispose();
}

void BaseBadge::tintBackground() {
    const rt::Color color = BadgesConfigVO::get()->colorOf(_colorType);
    _tinteableBackground->setTint(color);
    _tinteableBackgroundBase->setTint(color);
}

void BaseBadge::hideImages() {
    _specialBackBurst->setVisible(false);
    _specialParticlesAnim->setVisible(false);
}

void BaseBadge::setPosition(int column) {
    _positionDirection = column % 2 == 0 ? LEFT_POSITIONING : RIGHT_POSITIONING;
}

void BaseBadge::placeBadge(bool animateIn) {
    if (!animateIn) return PlacedBehaviour(*_badgeAnimator, layout()).trigger();
    play(std::make_unique<InAnimationBehaviour>(*_badgeAnimator, layout(), _positionDirection),
         When::Scheduled);
}

void BaseBadge::play(std::unique_ptr<IBadgeBehaviour> behaviour, When when) {
    if (when == When::Direct || !_badgesScheduler) return behaviour->trigger();
    _badgesScheduler->scheduleBehaviour(std::move(behaviour));
}

void BaseBadge::turnOffMarks() {
    _notification->setVisible(false);
    _checkMark->setVisible(false);
    _willUseCheckMark = false;
}

void BaseBadge::useNotificationMark(When when) {
    if (when == When::Scheduled && _willUseCheckMark) return;
    const bool wiggles = BadgesConfigVO::get()->wiggles("notification");
    play(std::make_unique<NotificationsAnimationBehaviour>(*_badgeAnimator, *_notification, wiggles,
                                                           _checkMark),
         when);
}

void BaseBadge::useCheckMark(When when) {
    if (when == When::Scheduled) _willUseCheckMark = true;
    _notification->setVisible(false);
    const bool wiggles = BadgesConfigVO::get()->wiggles("checkmark");
    play(std::make_unique<CheckMarkAnimationBehaviour>(*_badgeAnimator, *_checkMark, wiggles), when);
}

void BaseBadge::floatGain(std::string_view imageName, int amount) {
    play(std::make_unique<FloatingParticlesAnimationBehaviour>(*_badgeAnimator, _positionDirection,
                                                               *_fullBadge->parent(), imageName, amount),
         When::Scheduled);
}

void BaseBadge::outAnimation() {
    OutAnimationBehaviour(*_badgeAnimator, _positionDirection, guarded([this] { onBadgeOut(); })).trigger();
}

void BaseBadge::onBadgeOut() {
    _badgeAnimator->dispose();
    _hasLeft = true;
    send(LEFT);
}

void BaseBadge::trackTap(std::string_view eventId, int sideMapLevel) const {
    Singleton::trackingManager().mainMapBadgeClicked(eventId, "", sideMapLevel);
}

// ---- the countdown ----

void TimeBadge::init() {
    BaseBadge::init();
    setTimer();
}

// Each tick reads the clock, so the countdown is right again when the game returns from the background.
void TimeBadge::initListeners() {
    BaseBadge::initListeners();
    on(bus(), NotificationType::ACTIVATE, [this] { startTicking(); });
    on(bus(), NotificationType::DEACTIVATE, [this] { _timer.cancel(); });
}

double TimeBadge::getTimeToHurry() const {
    return MainMapConfigVO::get()->hurryUpTimePercent * getBadgeTotalTime() / 1000;
}

std::string TimeBadge::timeText(double secondsLeft) const {
    return TimeFormat::formatTimeAbvSimplified(secondsLeft);
}

void TimeBadge::setTimer() {
    clearTimer();
    _timeLeft = secondsLeft();
    _timeToHurry = getTimeToHurry();
    if (_timeLeft <= 0) return onTimesUp();
    if (_timeLeft > AbstractTimerUtil::OUT_OF_SIGHT_SECONDS) return;
    _counting = true;
    startTicking();
    _timerText->setText(timeText(_timeLeft));
    _timerContainer->setVisible(true);
}

void TimeBadge::startTicking() {
    _timer.cancel();
    if (_counting) _timer = everyMs(1000, [this] { onTimerUpdate(); });
}

void TimeBadge::onTimerUpdate() {
    _timeLeft = secondsLeft();
    if (_timeLeft < 0) return onTimeExpires();
    _timerText->setText(timeText(_timeLeft));
    useHurryUp();
}

void TimeBadge::useHurryUp() {
    if (_timeLeft > _timeToHurry || _redTimer->visible()) return;
    HurryUpBehaviour(*_badgeAnimator, *_redTimer, BadgesConfigVO::get()->wiggles("hurryUp")).trigger();
}

void TimeBadge::clearTimer() {
    if (!std::exchange(_counting, false)) return;
    _badgeAnimator->stopBadgeAnimation();
    _timer.cancel();
    _timerContainer->setVisible(false);
    _redTimer->setVisible(false);
    _timerText->setText("");
}

void TimeBadge::onBadgeOut() {
    clearTimer();
    BaseBadge::onBadgeOut();
}

}  // namespace game

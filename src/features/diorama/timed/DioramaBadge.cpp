#include "features/diorama/timed/DioramaBadge.h"

#include "features/diorama/timed/DioramaManager.h"
#include "services/bus/DioramaNotifications.h"
#include "ui/popups/NamedPopups.h"

namespace game {

using namespace NotificationType;

DioramaBadge::DioramaBadge(const DioramaDef& currentDiorama, rt::Ref<BadgesScheduler> scheduler)
    : TimeBadge(BadgesTypes::BADGE_TYPE_DIORAMA, std::move(scheduler)), _dioramaId(currentDiorama.id) {}

const DioramaDef* DioramaBadge::diorama() const {
    return Singleton::dioramaManager().getDioramaById(_dioramaId);
}

void DioramaBadge::initListeners() {
    TimeBadge::initListeners();
    on(bus(), DIORAMA_COMPLETED, [this](int id) {
        if (id == _dioramaId && !_timeIsUp) _completedLayout->setVisible(true);
    });
    on(bus(), DIORAMA_TIME_UP, [this](int id) {
        if (id != _dioramaId) return;
        _timeIsUp = true;
        clearTimer();
        showWhetherComplete();
    });
    on(bus(), DIORAMA_ANIMATION_COMPLETE, [this] { followCurrentDiorama(); });
}

void DioramaBadge::setImage() {
    TimeBadge::setImage();
    showImage("Diorama");
    showWhetherComplete();
}

void DioramaBadge::showWhetherComplete() {
    const DioramaManager& dioramas = Singleton::dioramaManager();
    const DioramaDef* shown = diorama();
    const bool allPlaced = shown && dioramas.getUnclaimedStickers(*shown).empty() &&
                           dioramas.getUnShowedStickers(*shown).empty();
    _completedLayout->setVisible(allPlaced);
    part(*_fullBadge, "swapLayout").setVisible(allPlaced);
}

void DioramaBadge::followCurrentDiorama() {
    const int current = Singleton::dioramaManager().currentDioramaId();
    if (std::exchange(_dioramaId, current) != current) _timeIsUp = false;
    setTimer();
    setImage();
}

void DioramaBadge::setTimer() {
    diorama() && diorama()->isTimed() ? TimeBadge::setTimer() : clearTimer();
}

double DioramaBadge::getTimeLeft() const {
    const DioramaDef* shown = diorama();
    return shown && shown->isTimed() ? double(shown->state->timeLeft()) : 0;
}

double DioramaBadge::getBadgeTotalTime() const {
    return diorama() ? double(diorama()->dioramaActiveTime()) : 0;
}

void DioramaBadge::onBadgeClicked() {
    NamedPopups::display("FTUEDioramaNoTutorial");
}

}  // namespace game

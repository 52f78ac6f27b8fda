#include "ui/popups/FLPopUpManager.h"

#include "runtime/navigation/PopupLayer.h"
#include "services/Singleton.h"
#include "services/bus/StoreNotifications.h"
#include "ui/popups/BaseUIBuilderPopup.h"

namespace game {

using Kind = BaseUIBuilderPopup::Kind;

FLPopUpManager& Singleton::popUpManager() {
    return servicesManager().getService<FLPopUpManager>();
}

FLPopUpManager& FLPopUpManager::instance() {
    return Singleton::popUpManager();
}

void FLPopUpManager::injectDependencies(ServicesManager&) {
    using namespace NotificationType;
    on(bus(), FORCE_CLOSE_POPUPS, [] { clearQueue(); });
    for (const auto& change : {DISPLAY_POPUP, CLOSE_POPUP})
        on(bus(), change, [this] { _lastChange = rt::sinceStart(); });
}

void FLPopUpManager::ending() {
    for (const auto& popup : getAllPopUps()) popup->dispose();
}

void FLPopUpManager::pushToQueue(BaseUIBuilderPopup& popup, Place place) {
    FLPopUpManager& self = instance();
    const auto& queue = self._popupQueue;
    std::size_t index = queue.size();
    if (place == Place::Front && (self._pendingCRMPopup || !getAllPopUps().empty())) {
        index = std::min<std::size_t>(self._pendingCRMPopup ? 0 : 1, queue.size());
        while (index < queue.size() && queue[index]->kind() == Kind::Reward) ++index;
    }
    self.insert(popup, index);
}

void FLPopUpManager::forceInsertFirstQueue(BaseUIBuilderPopup& popup) {
    instance().insert(popup, 0);
}

void FLPopUpManager::insert(BaseUIBuilderPopup& popup, std::size_t index) {
    if (isQueued(popup) || popup.state() == BaseUIBuilderPopup::State::Closed) return;
    _popupQueue.emplace(_popupQueue.begin() + std::ptrdiff_t(index), &popup);
    if (_popupQueue.size() == 1) showNextPopup();
}

void FLPopUpManager::popFromQueue(BaseUIBuilderPopup& popup) {
    FLPopUpManager& self = instance();
    const bool wasQueued = std::erase(self._popupQueue, rt::Ref<BaseUIBuilderPopup>(&popup)) > 0;
    if (wasQueued || getAllPopUps().empty()) self.showNextPopup();
}

void FLPopUpManager::showNextPopup() {
    if (_popupQueue.empty()) {
        if (queueLength() == 0) bus().send(NotificationType::POPUP_QUEUE_EMPTY);
        return;
    }
    if (!campaignIsShowing()) return _popupQueue.front()->displayPopUp();
    if (std::exchange(_pendingCRMPopup, true)) return;
    once(bus(), NotificationType::CLOSE_CRM_POPUP, [this] {
        _pendingCRMPopup = false;
        showNextPopup();
    });
}

void FLPopUpManager::forceDisplayNextPopup() {
    auto& queue = instance()._popupQueue;
    if (queue.size() < 2) return;
    queue.pop_front();
    queue.front()->displayPopUp();
}

void FLPopUpManager::clearQueue() {
    const auto dropped = std::exchange(instance()._popupQueue, {});
    const auto forgotten = std::exchange(instance()._putAside, {});
    instance()._elementQueue.clear();
}

std::deque<rt::Ref<BaseUIBuilderPopup>> FLPopUpManager::takeThoseWaiting() {
    const auto waits = [](const auto& popup) { return popup->state() == BaseUIBuilderPopup::State::Waiting; };
    std::deque<rt::Ref<BaseUIBuilderPopup>> taken;
    std::ranges::copy_if(_popupQueue, std::back_inserter(taken), waits);
    std::erase_if(_popupQueue, waits);
    return taken;
}

void FLPopUpManager::putQueueAside() {
    std::ranges::move(instance().takeThoseWaiting(), std::back_inserter(instance()._putAside));
}

void FLPopUpManager::takeUpQueue() {
    for (const auto& popup : std::exchange(instance()._putAside, {})) pushToQueue(*popup);
}

void FLPopUpManager::letThrough(const rt::Action& queue) {
    const auto waiting = instance().takeThoseWaiting();
    queue();
    for (const auto& popup : waiting) pushToQueue(*popup);
}

void FLPopUpManager::pushElementToQueue(rt::DisplayObject& element) {
    auto& queue = instance()._elementQueue;
    if (std::ranges::count(queue, &element, &rt::Weak<rt::DisplayObject>::get) == 0)
        queue.emplace_back(element);
}

void FLPopUpManager::popElementFromQueue(rt::DisplayObject& element) {
    const auto isIt = [&](const rt::Weak<rt::DisplayObject>& queued) { return queued.get() == &element; };
    if (std::erase_if(instance()._elementQueue, isIt) > 0 && queueLength() == 0) instance().showNextPopup();
}

int FLPopUpManager::queueLength() {
    FLPopUpManager& self = instance();
    std::erase_if(self._elementQueue, [](const auto& element) { return !element; });
    return int(self._popupQueue.size() + self._elementQueue.size());
}

bool FLPopUpManager::isQueued(const BaseUIBuilderPopup& popup) const {
    return std::ranges::count(_popupQueue, &popup, &rt::Ref<BaseUIBuilderPopup>::get) > 0;
}

bool FLPopUpManager::hasPopupInQueue(const BaseUIBuilderPopup& popup) {
    return getCurrentPopUp() == &popup || instance().isQueued(popup);
}

bool FLPopUpManager::hasPopupInQueue(rt::Name popupName) {
    const auto isNamedSo = [&](const auto& popup) { return popup && popup->getPopupName() == popupName; };
    return isNamedSo(getCurrentPopUp()) || std::ranges::any_of(instance()._popupQueue, isNamedSo);
}

BaseUIBuilderPopup* FLPopUpManager::getCurrentPopUp() {
    const auto shown = getAllPopUps();
    for (auto entry = shown.rbegin(); entry != shown.rend(); ++entry) {
        auto* popup = dynamic_cast<BaseUIBuilderPopup*>(entry->get());
        if (popup && popup->kind() != Kind::Callout && popup->isInitialized()) return popup;
    }
    return nullptr;
}

std::vector<rt::Ref<rt::DisplayObject>> FLPopUpManager::getAllPopUps() {
    return rt::PopupLayer::current().popups();
}

bool FLPopUpManager::checkForPopupsInPurchaseFlow() {
    const BaseUIBuilderPopup* current = getCurrentPopUp();
    return !current || (current->kind() == Kind::Lives && getAllPopUps().size() == 1);
}

bool FLPopUpManager::hasPriority(const BaseUIBuilderPopup& popup) {
    return popup.hasPriority();
}

void FLPopUpManager::closeAllPopUps() {
    for (const auto& entry : getAllPopUps()) {
        if (const auto popup = entry.as<BaseUIBuilderPopup>())
            popup->closePopUp();
        else
            entry->dispose();
    }
}

bool FLPopUpManager::pressBackKey() {
    using Popup = BaseUIBuilderPopup;
    constexpr rt::Milliseconds TIME_TO_READ = 600;
    const rt::Ref<Popup> popup(getCurrentPopUp());
    if (!popup || !popup->androidBackButtonEnabled()) return false;
    const bool isRead = rt::sinceStart() >= instance()._lastChange + TIME_TO_READ;
    if (popup->state() == Popup::State::Open && (isRead || popup->backKey() == Popup::BackKey::Closes))
        popup->closePopUpFromBackButton();
    return true;
}

void FLPopUpManager::backKeyClosedASheet() {
    instance()._lastChange = rt::sinceStart();
}

}  // namespace game

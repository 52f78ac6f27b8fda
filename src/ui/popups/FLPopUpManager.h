// Which popup the player sees next
//
// Queued popups show one at a time, first in, first out; a popup stays at the head of the queue while it is
// on screen. A popup may ask for the front, but normally stays behind rewards that wait there. While a
// campaign of the CRM client is open, the whole queue waits. Popups that are displayed directly ignore the
// queue: they neither wait for it nor advance it. When nothing is left, the manager sends "popupQueueEmpty".
// Popups that wait when the player leaves home for another page are put aside until the player returns.
#pragma once
#include "runtime/display/DisplayObject.h"
#include "services/ServicesManager.h"

#include <deque>

namespace game {

class BaseUIBuilderPopup;

class FLPopUpManager : public IService {
public:
    static constexpr rt::Name NAME = "FLPopUpManager";
    enum class Place { Back, Front };

    void injectDependencies(ServicesManager&) override;

    static void pushToQueue(BaseUIBuilderPopup&, Place = Place::Back);
    static void forceInsertFirstQueue(BaseUIBuilderPopup&);  // also ahead of rewards
    static void popFromQueue(BaseUIBuilderPopup&);           // the popup calls it at the end of its close
    static void forceDisplayNextPopup();  // shows the next popup now, above the one that is open
    static void clearQueue();             // popups on screen stay
    static void putQueueAside();          // popups on screen stay
    static void takeUpQueue();
    // Calls `queue`. The popups that it adds are shown before those that already wait.
    static void letThrough(const rt::Action& queue);

    // For an element that is not a popup. "popupQueueEmpty" is not sent until the owner removes the element.
    static void pushElementToQueue(rt::DisplayObject&);
    static void popElementFromQueue(rt::DisplayObject&);

    static int queueLength();
    static bool hasPopupInQueue(const BaseUIBuilderPopup&);  // also true for the current popup
    static bool hasPopupInQueue(rt::Name popupName);
    static BaseUIBuilderPopup* getCurrentPopUp();                   // the topmost on screen
    static std::vector<rt::Ref<rt::DisplayObject>> getAllPopUps();  // oldest first
    static bool checkForPopupsInPurchaseFlow();                     // true if no popup blocks a purchase
    static bool hasPriority(const BaseUIBuilderPopup&);

    static void closeAllPopUps();
    static bool pressBackKey();         // false if there is no current popup, or it ignores the key
    static void backKeyClosedASheet();  // of the phone, or a video; a second press may be meant for it too

private:
    static FLPopUpManager& instance();
    static bool campaignIsShowing();  // defined in features/promotions/PopupAnswers.cpp
    void ending() override;
    bool isQueued(const BaseUIBuilderPopup&) const;
    std::deque<rt::Ref<BaseUIBuilderPopup>> takeThoseWaiting();
    void insert(BaseUIBuilderPopup&, std::size_t index);
    void showNextPopup();

    std::deque<rt::Ref<BaseUIBuilderPopup>> _popupQueue, _putAside;
    std::vector<rt::Weak<rt::DisplayObject>> _elementQueue;
    bool _pendingCRMPopup = false;
    rt::Milliseconds _lastChange = 0;  // when a popup has last come or gone, or a sheet above it
};

}  // namespace game

// Which popup the player sees next
//
// Queued popups show one at a time, first in, first out; a popup stays at the head of the queue while it is
// on screen. One may ask for the front, but never gets ahead of rewards that wait there, and a campaign of
// the CRM client holds the whole queue back until it closes. Popups that are displayed directly live beside
// the queue and neither wait for it nor advance it. When nothing is left, "popupQueueEmpty" lets the home
// screen's arrival go on. What waits when the player leaves home for another page is put aside until he is
// back.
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
    static void forceInsertFirstQueue(BaseUIBuilderPopup&);  // ahead of rewards too
    static void popFromQueue(BaseUIBuilderPopup&);           // by the popup, as its close ends
    static void forceDisplayNextPopup();                     // over the head, which leaves the queue
    static void clearQueue();                                // those on screen stay
    static void putQueueAside();                             // they stay, too
    static void takeUpQueue();
    static void letThrough(const rt::Action& queue);  // what it queues comes before all that waits already

    // Elements that take turns outside the popups count as queued until their owner takes them out.
    static void pushElementToQueue(rt::DisplayObject&);
    static void popElementFromQueue(rt::DisplayObject&);

    static int queueLength();
    static bool hasPopupInQueue(const BaseUIBuilderPopup&);  // or is it the current one
    static bool hasPopupInQueue(rt::Name popupName);
    static BaseUIBuilderPopup* getCurrentPopUp();                   // the topmost on screen
    static std::vector<rt::Ref<rt::DisplayObject>> getAllPopUps();  // oldest first
    static bool checkForPopupsInPurchaseFlow();                     // true if none is in a purchase's way
    static bool hasPriority(const BaseUIBuilderPopup&);

    static void closeAllPopUps();
    static bool pressBackKey();  // false if the current popup does not take it, or there is none

private:
    static FLPopUpManager& instance();
    static bool campaignIsShowing();  // features/promotions/PopupAnswers.cpp
    void ending() override;
    bool isQueued(const BaseUIBuilderPopup&) const;
    std::deque<rt::Ref<BaseUIBuilderPopup>> takeThoseWaiting();
    void insert(BaseUIBuilderPopup&, std::size_t index);
    void showNextPopup();

    std::deque<rt::Ref<BaseUIBuilderPopup>> _popupQueue, _putAside;
    std::vector<rt::Weak<rt::DisplayObject>> _elementQueue;
    bool _pendingCRMPopup = false;
};

}  // namespace game

#include "features/events/modules/EventMysteryBoxDef.h"

#include "features/events/EventKind.h"
#include "features/events/EventTypes.h"
#include "features/events/popups/EventPopup.h"
#include "services/Singleton.h"
#include "services/player/User.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

void openBoxes(const EventDef& event) {
    constexpr const char* POPUP = "EventMysteryBoxPopup";
    const bool wasWatched = Singleton::user().getVignetteWatched(event.startVignette);
    EventPopup::afterVignette(event.startVignette, [context = PopupContext{.eventId = event.id},
                                                    key = event.startVignette, wasWatched] {
        const bool hasPlayed = !wasWatched && Singleton::user().getVignetteWatched(key);
        hasPlayed ? NamedPopups::display(POPUP, context) : NamedPopups::queueOnce(POPUP, context);
    });
}

const EventKinds::Entry BOXES{EventTypes::EVENT_TYPE_MYSTERY_BOX,
                              {.open = openBoxes, .isInPregame = false, .canBeCompleted = false}};

}  // namespace

bool EventMysteryBoxDef::canPurchase() const {
    return Singleton::user().getCurrencyBalance(currency) >=
           boxStoreObject["price_per_unit"].toDouble() * boxStoreObject["amount"].toDouble();
}

bool EventMysteryBoxDef::canTradeOut(double now) const {
    return recycleStartDate < now && now < recycleEndDate &&
           Singleton::user().getCurrencyBalance(currency) > 0;
}

const rt::FieldList& EventMysteryBoxDef::fields() {
    using R = EventMysteryBoxDef;
    static const rt::FieldList list{{"boxStoreObject", &R::boxStoreObject},
                                    {"currency", &R::currency},
                                    {"currencyAsset", &R::currencyAsset},
                                    {"lootTable", &R::lootTable},
                                    {"recycleStartDate", &R::recycleStartDate},
                                    {"recycleEndDate", &R::recycleEndDate},
                                    {"recycleCurrencyTarget", &R::recycleCurrencyTarget},
                                    {"recycleCurrencyAsset", &R::recycleCurrencyAsset},
                                    {"recycleExchangeRate", &R::recycleExchangeRate}};
    return list;
}

}  // namespace game

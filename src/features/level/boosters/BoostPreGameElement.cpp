#include "features/level/boosters/BoostPreGameElement.h"

#include "features/events/EventManager.h"
#include "features/quests/GenericQuestManager.h"

namespace game {

void BoostPreGameElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("boostCollectionImage", _boostCollectionImage);
}

void BoostPreGameElement::build() {
    UIBuilderUIElement::build();
    setTouchable(false);
    const EventDef* event = Singleton::eventManager().getActiveEvent(EventTypes::EVENT_TYPE_COLLECTION);
    if (!event) return;

    const Quest* quest = Singleton::questManager().getEventQuest(event->id);
    if (quest && quest->hasBonus())
        _boostCollectionImage->setTexture(texture(GenericQuestManager::getIconTexture(*quest)),
                                          rt::Image::Fit::KeepSize);
}

}  // namespace game

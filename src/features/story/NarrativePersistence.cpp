#include "features/story/NarrativePersistence.h"

#include "services/Singleton.h"
#include "services/bus/StoryNotifications.h"
#include "services/gs/GS.h"

namespace game {

void NarrativePersistence::build() {
    Object::build();
    _handle = Singleton::gs().persistence().registerObject(*this);
    on(bus(), NotificationType::NARRATIVE_LAST_SEASON_OPENED, [this](const rt::Value& season) {
        const std::string_view kind = season["seasonal"].toBool() ? SEASONAL : NORMAL;
        if (std::exchange(_lastSeasonOpened, kind) != kind) Singleton::gs().persistence().persist(*this);
    });
}

void NarrativePersistence::setNewLastSeasonalIntro(std::string_view prefix) {
    _lastSeasonalSeasonIntro = prefix;
    Singleton::gs().persistence().persist(*this);
}

void NarrativePersistence::recover(std::string_view, int, const rt::Value& blob) {
    if (const auto kind = blob["lastSeasonOpened"].text(); !kind.empty()) _lastSeasonOpened = kind;
    if (const auto prefix = blob["lastSeasonalSeasonIntro"].text(); !prefix.empty())
        _lastSeasonalSeasonIntro = prefix;
}

rt::Value NarrativePersistence::persist(std::string_view) {
    return rt::Value::object(
        {{"lastSeasonOpened", _lastSeasonOpened}, {"lastSeasonalSeasonIntro", _lastSeasonalSeasonIntro}});
}

}  // namespace game

/*
 * Counts what the player owns by asking each manager or saved state, and returns the totals as one
 * flat object. Nothing is changed or cached, so a test can call possessions before and after a
 * step and compare the two results. The helpers reduce nested data to single numbers.
 */
#include "support/Possessions.h"

#include "features/album/StickerManager.h"
#include "features/collections/CollectibleManager.h"
#include "features/diorama/progression/Diorama.h"
#include "features/diorama/progression/DioramaPersistence.h"
#include "features/story/Narrative.h"
#include "services/player/User.h"

namespace test {
namespace {

using game::Singleton;
using rt::Value;

// Adds up the amounts held, not the kinds: three of one and two of another count as 5.
int boostersHeld() {
    int count = 0;
    for (const Value& kinds : {Singleton::user().gameBoosters(), Singleton::user().pregameBoosters()})
        for (const auto& [name, held] : kinds.members()) count += held.toInt();
    return count;
}

// Counts the unlocked stickers whose isHolo is false, so holo stickers are left out.
int stickersOwned() {
    return int(std::ranges::count(Singleton::stickerManager().getStickersUnlocked(), false,
                                  &game::StickerDef::isHolo));
}

// Sums over every defined sticker, holo ones included, so this can grow while stickersOwned stays
// the same.
int stickersDrawn() {
    int count = 0;
    for (const game::StickerDef* sticker : Singleton::stickerManager().getStickersDefs())
        count += sticker->duplicatedAmount();
    return count;
}

int componentsOwned() {
    int count = 0;
    for (const auto& [id, component] : Singleton::collectibleManager().components())
        count += game::CollectibleManager::hasComponent(component);
    return count;
}

// A saved sticker counts only when its unlockAnimation flag is true.
int homeStickers() {
    const Value stickers = game::DioramaProgressionPersistence::getInstance().getStickers();
    return int(std::ranges::count_if(stickers.members(), [](const Value::Member& sticker) {
        return sticker.value["unlockAnimation"].toBool();
    }));
}

int scenesFinished() {
    const Value scenes = game::DioramaProgressionPersistence::getInstance().getDioramas();
    return int(std::ranges::count_if(scenes.members(), [](const Value::Member& scene) {
        return scene.value["state"] == game::Diorama::DIORAMA_STATE_COMPLETE;
    }));
}

// Counts the parts listed in ctaIndexes that a started scene has reached. With indexes 2, 5 and 8
// and current part 5, the scene adds 2; a scene not yet started adds 0. It is a template because
// the two managers keep their seasons in separate lists.
int beatsBought(const auto& seasons) {
    int count = 0;
    for (const auto& season : seasons)
        for (const game::NarrativeEpisode& episode : season->episodes)
            for (const game::NarrativeScene& scene : episode.scenes)
                for (const int part : scene.ctaIndexes)
                    count += scene.isStarted() && part <= scene.currentPartId();
    return count;
}

}  // namespace

// The keys are the names tests use and need not match the game's: "gems" reads the currency
// "uranium".
Value possessions() {
    const game::User& user = Singleton::user();
    return Value::object(
        {{"coins", user.getCurrencyBalance("coins")},
         {"gems", user.getCurrencyBalance("uranium")},
         {"stars", user.getCurrencyBalance("stars")},
         {"pearls", user.getCurrencyBalance("pearls")},
         {"boosters", boostersHeld()},
         {"home", homeStickers()},
         {"scenes", scenesFinished()},
         {"album", stickersOwned()},
         {"drawn", stickersDrawn()},
         {"components", componentsOwned()},
         {"storyBeats", beatsBought(Singleton::narrativeManager().seasons())},
         {"specialBeats", beatsBought(Singleton::seasonalNarrativeManager().seasonalSeasons())}});
}

}  // namespace test

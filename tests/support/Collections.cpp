/*
 * Puts small collections and albums in the place of the packaged ones, and takes the player to
 * them. collectionOf and albumOf rewrite documents in the bootstrap config, while obtain, copiesOf
 * and stickIn work through the managers on what those documents define. So the documents come
 * first and the player's possessions after them.
 */
#include "support/Collections.h"

#include "data/formats/Json.h"
#include "features/album/StickerManager.h"
#include "features/collections/CollectibleManager.h"
#include "features/events/EventManager.h"
#include "runtime/clock/TimeSource.h"
#include "services/bus/DioramaNotifications.h"
#include "services/bus/NotificationType.h"
#include "support/Game.h"

namespace test {

using namespace game;
using rt::Value;

void collectionOf(const std::vector<Component>& components, std::string_view collectibles) {
    const Value extras = rt::parseJson(collectibles);
    Value parts, wholes, shelf = Value::array();
    // `whole` is the id of the collectible that the component belongs to. Components sharing it
    // end up as parts of one collectible.
    for (const auto& [id, rarity, whole] : components) {
        parts.set(id, Value::object({{"component_id", id},
                                     {"component_name", id},
                                     {"component_type", rarity},
                                     {"collectible_id", whole},
                                     {"enabled", extras[id]["enabled"].toBool(true)}}));
        // The component is already stored by now; just the collectible is skipped when an earlier
        // component has named it.
        if (wholes.has(whole)) continue;
        // The size is read before this collectible is added, so ids start at 1. Components of
        // teapot, teapot and kettle give teapot 1 and kettle 2.
        Value def = Value::object({{"collectible_id", whole}, {"id", wholes.size() + 1}, {"enabled", true}});
        // The further members are set last, so they can also override the defaults above, such as
        // "enabled".
        for (const auto& [key, value] : extras[whole].members()) def.set(key, value);
        wholes.set(whole, def);
        shelf.add(def);
    }
    BootstrapConfig& config = Singleton::bootstrapConfig();
    config.store("ComponentsConfig", Value::object({{"definitions", parts}}));
    config.store("CollectiblesConfig", Value::object({{"definitions", wholes}}));
    config.store("CollectionListConfig", Value::object({{"shelf", shelf}}));
    // The three documents refer to each other by id, so all are stored before the manager starts
    // over.
    Singleton::collectibleManager().init();
}

void obtain(const std::vector<std::string>& componentIds) {
    for (const std::string& id : componentIds) Singleton::collectibleManager().claimComponent(id);
}

void startBoxEvent() {
    // The clock is in milliseconds: 24 * 60 * 60 * 1000 = 86,400,000 is one day.
    EventDef event{.id = "catch", .type = "MBE", .endTime = double(rt::now()) + 86'400'000};
    event.mysterybox =
        rt::readRecord<EventMysteryBoxDef>(rt::parseJson(R"({"currency": "coal", "lootTable": "mbox_catch",
        "boxStoreObject": {"type": "event_mystery_box", "amount": 1, "price_per_unit": 25, "currency_type": "coal"}})"));
    Singleton::eventManager().activate(std::move(event));
}

void albumOf(const std::vector<std::string>& stickerIds) {
    BootstrapConfig& config = Singleton::bootstrapConfig();
    Value stickers = config.stored("StickersCollectionConfig");
    const Value all = stickers["stickers"];
    // Each packaged sticker is switched on or off explicitly. An id that the package doesn't have
    // is passed over and adds no sticker.
    for (const auto& [id, sticker] : all.members())
        stickers.set({"stickers", id, "enabled"}, std::ranges::count(stickerIds, id) > 0);
    config.store("StickersCollectionConfig", stickers);

    Value extra = config.stored("StickersCollectionExtraConfig");
    for (const char* pack : {"extra_pack", "mystery_pack"})
        extra.set({"stickerPacksRarity", pack, "holo"}, 0);
    config.store("StickersCollectionExtraConfig", extra);
}

int copiesOf(std::string_view stickerId) {
    return Singleton::stickerManager().getStickerDef(stickerId)->duplicatedAmount();
}

void stickIn(const std::vector<std::string>& stickerIds) {
    for (const std::string& id : stickerIds) {
        // The id must be that of a defined sticker, because the result is dereferenced at once.
        // The copy is awarded before it is placed, so there is one to place.
        StickerDef& sticker = *Singleton::stickerManager().getStickerDef(id);
        sticker.awardSticker();
        sticker.place();
    }
}

void toTheAlbums(Game& game, const std::function<void()>& atHome) {
    game.toHub(30);
    // Hears just what is sent from here on. If the arrival isn't announced within 10 seconds, the
    // player goes on to the albums all the same.
    const Recorder arrival(NotificationType::DIORAMA_SCREEN_FLOW_ENDED);
    game.waitUntil([&] { return !arrival.heard.empty(); }, 10);
    if (atHome) atHome();
    bus().send(NotificationType::CHANGE_CURRENT_SCREEN, "collections");
    game.wait(1);
}

void scrollTo(Game& game, const std::string& button) {
    game.wait(1.5);
    // A wait of 0 seconds merely asks whether the button is there, and guards the dereference
    // after it. The button counts as in view once its top edge is above 800.
    const auto isWellInView = [&] {
        return game.waitFor(button, 0) && game.find(button)->globalBounds().y < 800;
    };
    // Each swipe drags the page up by 300, and the pause lets it move before the next look. After
    // 20 swipes this gives up without failing, so it is the test's next tap that would show the
    // problem.
    for (int swipes = 0; swipes < 20 && !isWellInView(); ++swipes) {
        game.swipe({320, 800}, {320, 500}, 1);
        game.wait(1);
    }
}

}  // namespace test

#include "support/Collections.h"

#include "data/formats/Json.h"
#include "features/album/StickerManager.h"
#include "features/collections/CollectibleManager.h"

namespace test {

using namespace game;
using rt::Value;

void collectionOf(const std::vector<Component>& components, std::string_view collectibles) {
    const Value extras = rt::parseJson(collectibles);
    Value parts, wholes, shelf = Value::array();
    for (const auto& [id, rarity, whole] : components) {
        parts.set(id, Value::object({{"component_id", id},
                                     {"component_name", id},
                                     {"component_type", rarity},
                                     {"collectible_id", whole},
                                     {"enabled", extras[id]["enabled"].toBool(true)}}));
        if (wholes.has(whole)) continue;
        Value def = Value::object({{"collectible_id", whole}, {"id", wholes.size() + 1}, {"enabled", true}});
        for (const auto& [key, value] : extras[whole].members()) def.set(key, value);
        wholes.set(whole, def);
        shelf.add(def);
    }
    BootstrapConfig& config = Singleton::bootstrapConfig();
    config.store("ComponentsConfig", Value::object({{"definitions", parts}}));
    config.store("CollectiblesConfig", Value::object({{"definitions", wholes}}));
    config.store("CollectionListConfig", Value::object({{"shelf", shelf}}));
    Singleton::collectibleManager().init();
}

void obtain(const std::vector<std::string>& componentIds) {
    for (const std::string& id : componentIds) Singleton::collectibleManager().claimComponent(id);
}

void albumOf(const std::vector<std::string>& stickerIds) {
    BootstrapConfig& config = Singleton::bootstrapConfig();
    Value stickers = config.stored("StickersCollectionConfig");
    const Value all = stickers["stickers"];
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

}  // namespace test

#include "features/collections/debug/BoxTally.h"

#include "features/collections/CollectibleManager.h"
#include "features/collections/boxes/BoxShelves.h"
#include "features/rewards/LootTable.h"
#include "features/rewards/Rewards.h"

namespace game {
namespace {

std::string from(const std::string& name, std::size_t position) {
    return name.substr(std::min(position, name.size()));
}

}  // namespace

const rt::FieldList& BoxTally::Row::fields() {
    static const rt::FieldList list{{"name", &BoxTally::Row::name},
                                    {"collectible", &BoxTally::Row::collectible},
                                    {"collection", &BoxTally::Row::collection},
                                    {"rarity", &BoxTally::Row::rarity},
                                    {"quantity", &BoxTally::Row::quantity}};
    return list;
}

std::vector<BoxStoreItemVO> BoxTally::componentBoxes() {
    const auto loot = LootConfigVO::get();
    const std::vector<BoxStoreItemVO> store = BoxShelves::all();
    std::vector<BoxStoreItemVO> boxes;
    for (const auto& [id, table] : loot->definitions) {
        const std::string& words = table.box_description;
        if (words.find("Component") == words.npos && words.find("10x Box") == words.npos) continue;
        const auto box = std::ranges::find(store.rbegin(), store.rend(), id, &BoxStoreItemVO::box_id);
        if (box != store.rend()) boxes.push_back(*box);
    }
    return boxes;
}

void BoxTally::buy(const BoxStoreItemVO& box, int boxes) {
    const LootTable table = LootConfigVO::get()->definitions.get(box.box_id);
    spent += box.price * boxes;
    for (int draw = 0; draw < boxes * box.quantity_rolled && !table.keys.empty(); ++draw) {
        const RewardDef rolled = table.rollForPrize().front();
        const Rewards granted =
            Singleton::rewardGeneralSystem().claimRewards({rolled}, "BOX TEST", Tracking::Off);
        if (granted.empty() || granted.front().empty()) continue;
        const std::string& name = granted.front().name;
        if (const auto row = std::ranges::find(rows, name, &Row::name); row != rows.end())
            ++row->quantity;
        else
            rows.push_back({name, from(name, 3), rt::Value(from(name, 5)).toInt(), rolled.type, 1});
    }
    std::ranges::stable_sort(rows, {}, &Row::collection);
}

std::vector<BoxTally::Collectible> BoxTally::summary() const {
    const CollectibleManager& collections = Singleton::collectibleManager();
    std::vector<Collectible> all;
    for (const auto& [id, def] : collections.collectibles()) {
        const Components components = collections.componentsOf(id);
        Collectible line{id, def.collectible_name, def.id, {}, !components.empty()};
        for (const ComponentDef& component : components) {
            const bool cameOut = std::ranges::count(rows, component.component_id, &Row::name) > 0;
            line.components.push_back(component.component_id + (cameOut ? " X " : ""));
            line.completed &= cameOut;
        }
        for (const RewardDef& reward : def.rewards)
            line.rewards.push_back(reward.name + ": " + std::to_string(reward.wholeAmount()));
        all.push_back(std::move(line));
    }
    std::ranges::stable_sort(all, {}, &Collectible::numericId);
    return all;
}

rt::Value BoxTally::boughtComponents() const {
    rt::Value byName = rt::Value::object();
    for (const Row& row : rows) byName.set(row.name, rt::writeRecord(row));
    return byName;
}

}  // namespace game

#pragma once
#include "features/collections/BoxStoreItemVO.h"

namespace game {

// The result when a developer opens many boxes at once. The prizes are real; nothing is paid.
struct BoxTally {
    struct Row {
        std::string name, collectible;
        int collection = 0;
        std::string rarity;  // the reward type in the loot table, such as "component-common"
        int quantity = 0;
        static const rt::FieldList& fields();
    };
    struct Collectible {
        std::string id, name;
        int numericId = 0;
        std::vector<std::string> components;  // with " X " after those that were drawn
        bool completed = false;
        std::vector<std::string> rewards;
    };

    static std::vector<BoxStoreItemVO> componentBoxes();
    void buy(const BoxStoreItemVO&, int boxes);
    std::vector<Collectible> summary() const;
    rt::Value boughtComponents() const;  // name -> row

    std::vector<Row> rows;  // sorted by collection
    int spent = 0;
};

}  // namespace game

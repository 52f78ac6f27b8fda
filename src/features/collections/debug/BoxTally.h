#pragma once
#include "features/collections/BoxStoreItemVO.h"

namespace game {

// What a developer got out of boxes that were opened in bulk. The prizes are real; nothing is paid.
struct BoxTally {
    struct Row {
        std::string name, collectible;
        int collection = 0;
        std::string rarity;  // the type of what was rolled
        int quantity = 0;
        static const rt::FieldList& fields();
    };
    struct Collectible {
        std::string id, name;
        int numericId = 0;
        std::vector<std::string> components;  // with " X " after those that came out
        bool completed = false;
        std::vector<std::string> rewards;
    };

    static std::vector<BoxStoreItemVO> componentBoxes();
    void buy(const BoxStoreItemVO&, int boxes);
    std::vector<Collectible> summary() const;
    rt::Value boughtComponents() const;  // name -> row

    std::vector<Row> rows;  // by collection
    int spent = 0;
};

}  // namespace game

// Records that are found by name, each registered in the folder of its feature. A family declares its list
// once:
//
//     using RewardRules = rt::NamedRecords<RewardRule>;
//
// each entry is made in a .cpp of its own feature:
//
//     const RewardRules::Entry RULE{"avatar", {.holds = lacksAvatar}};
//
// and `RewardRules::find(name)` looks it up. ClassRegistry.h does the same for classes.
#pragma once
#include "data/Errors.h"

#include <map>
#include <string>

namespace rt {

template <class Record> class NamedRecords {
public:
    struct Entry {
        Entry(std::string_view name, Record record) {
            if (!records().emplace(name, std::move(record)).second) broken("Two records share a name", name);
        }
    };

    static const Record* find(std::string_view name) {
        const auto found = records().find(name);
        return found == records().end() ? nullptr : &found->second;
    }

    static const auto& all() { return records(); }  // sorted by name

private:
    static auto& records() {
        static std::map<std::string, Record, std::less<>> all;
        return all;
    }
};

}  // namespace rt

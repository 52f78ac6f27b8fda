// Queries that the libraries of the phone and of the web page share.
#pragma once
#include "data/Record.h"
#include "features/social/network/ISocialLibrary.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"

namespace game::GraphQuery {

constexpr std::string_view REQUEST_FIELDS = "data,id,message,from";
constexpr int LONGEST_LIST = 100;

inline std::string joined(const ISocialLibrary::Names& names) {
    return rt::writeRecord(names).toString();  // separated by commas
}

inline std::string actionType(std::string_view action) {
    return Singleton::gameConfig().FB_APP_NS + ":" + std::string(action);
}

}  // namespace game::GraphQuery

#pragma once
#include <algorithm>
#include <array>
#include <string_view>

namespace game {

namespace EventTypes {

using Code = std::string_view;
constexpr Code EVENT_TYPE_LIMITED_TIME_MINIMAP = "LTM";
constexpr Code EVENT_TYPE_COLLECT_POINTS = "CPE";
constexpr Code EVENT_TYPE_WIN_STREAK = "WSE";
constexpr Code EVENT_TYPE_TERRITORY = "ETT";
constexpr Code EVENT_TYPE_LOG_IN = "LIE";
constexpr Code EVENT_TYPE_MYSTERY_BOX = "MBE";
constexpr Code EVENT_TYPE_COLLECTION = "COE";
constexpr Code EVENT_TYPE_PLAYER_VS_PLAYER = "PVP";
constexpr Code EVENT_TYPE_HIGH_ROLLERS = "HRE";
constexpr Code EVENT_TYPE_EOC = "EOC";
constexpr Code EVENT_TYPE_TEAM_VS_TEAM = "TVT";
constexpr Code EVENT_TYPE_DIZZY_OFF = "DRO";
constexpr Code EVENT_TYPE_LEADERBOARD_FIRST = "FIR";
constexpr Code EVENT_TYPE_LEADERBOARD_LEGEND = "LEG";
constexpr Code EVENT_TYPE_LEADERBOARD_SIMPLE = "LES";
constexpr Code EVENT_TYPE_REPEATABLE_QUEST = "REQ";
constexpr Code EVENT_TYPE_RACE_EVENT = "RE";
constexpr Code EVENT_TYPE_SEASONAL_NARRATIVE = "SN";
constexpr Code EVENT_SUBTYPE_WEEKEND_LEAGUE = "WL";

constexpr bool isOneOf(Code type, std::initializer_list<Code> types) {
    return std::ranges::count(types, type) > 0;
}

}  // namespace EventTypes

// The keys under which an event's entry holds its modules.
namespace EventModuleTypes {

using Key = std::string_view;
constexpr Key MINIMAP_MODULE = "minimap";
constexpr Key WINSTREAK_MODULE = "winstreak";
constexpr Key TERRITORY_MODULE = "territory";
constexpr Key FAKEPVP_MODULE = "fakePvp";
constexpr Key PVP_MODULE = "pvp";
constexpr Key TVT_MODULE = "tvt";
constexpr Key EOC_MODULE = "eoc";
constexpr Key COLLECTION_MODULE = "collection";
constexpr Key LEADERBOARD_MODULE = "leaderboard";
constexpr Key POINT_COLLECTOR_MODULE = "pointCollector";
constexpr Key COMPOSITE = "composite";
constexpr Key PRE_EVENT = "preEvent";
constexpr Key SECONDARY_COLLECTION_MODULE = "secondaryCollection";
constexpr Key ROUND_MODULE = "roundsModule";
constexpr Key LOGIN_MODULE = "login";
constexpr Key MYSTERYBOX_MODULE = "mysterybox";

// If an event's entry lacks some keys of one of these modules, they are copied from the event's template.
inline constexpr std::array MODULE_LIST{MINIMAP_MODULE,
                                        WINSTREAK_MODULE,
                                        TERRITORY_MODULE,
                                        FAKEPVP_MODULE,
                                        PVP_MODULE,
                                        TVT_MODULE,
                                        EOC_MODULE,
                                        COLLECTION_MODULE,
                                        LEADERBOARD_MODULE,
                                        POINT_COLLECTOR_MODULE,
                                        COMPOSITE,
                                        PRE_EVENT,
                                        SECONDARY_COLLECTION_MODULE,
                                        ROUND_MODULE};

// Templates whose events have their own analytics.
constexpr std::string_view WET_AND_WILD = "WetAndWild", BNB = "BnB", HIGH_ROLLERS = "HighRollers";

}  // namespace EventModuleTypes

}  // namespace game

#include "services/player/UserCleanUp.h"

#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "services/player/UserData.h"
#include "services/texts/TimeFormat.h"

#include <algorithm>

namespace game::UserCleanUp {
namespace {

using rt::Value;
using Text = std::string_view;

// Keys with these prefixes are still used, even if the id that follows contains "TVT".
constexpr Text LIVING_PREFIXES[] = {User::ONE_TIME_SEEN, User::LOOT_POOL_PREFIX, User::POPUP_SHOW_PREFIX,
                                    User::NOTIFICATION_VOLUME_PREFIX};

bool holds(Text key, Text part) {
    return key.find(part) != key.npos;
}

bool isLeftOver(Text key) {
    if (std::ranges::any_of(LIVING_PREFIXES, [=](Text prefix) { return key.starts_with(prefix); }))
        return false;
    return holds(key, "TVT") || key == UserData::DM_DEPRECATED_HAS_PAID || key == JOINED_COPY;
}

bool isLeftOverInALevel(Text key) {
    if (key == "score" || key.starts_with("keys")) return false;
    return holds(key, UserData::DM_DEPRECATED_STARS) ||
           holds(key, UserData::DM_DEPRECATED_LAST_ATTEMPT_TIMESTAMP) || holds(key, "score");
}

}  // namespace

void cleanUnusedProperties(User& user) {
    const Value state = Singleton::gs().state();
    for (const auto& [key, value] : state.members())
        if (isLeftOver(key)) user.set({key}, {});

    if (!state["levels"].isObject()) user.levelsMapper.clear();
    for (const auto& [level, record] : state["levels"].members())
        for (const auto& [key, value] : record.members())
            if (isLeftOverInALevel(key)) user.levelsMapper.set({level, key}, {});

    const User::Seconds now = TimeFormat::timestamp();
    for (const auto& [channel, friends] : state[User::SOCIAL_CHANNEL_TIMESTAMPS].members())
        for (const auto& [friendId, time] : friends.members())
            if (time.toInt64() <= now - GameConfig::REQUEST_SEND_INTERVAL)
                user.set({User::SOCIAL_CHANNEL_TIMESTAMPS, channel, friendId}, {});

    for (const auto& [name, booster] : state["unlimitedBoosters"].members())
        if (booster["boosterExpirationTime"].toInt64() <= now * 1000)
            user.set({"unlimitedBoosters", name}, {});
}

}  // namespace game::UserCleanUp

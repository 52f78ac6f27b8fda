// Merges the diorama's records when two copies of a player's state are merged.
#include "features/diorama/DioramaTypes.h"
#include "services/player/SavedMembers.h"
#include "services/player/StateRecovery.h"

#include <algorithm>

namespace game {
namespace {

using namespace DioramaRecord;
using rt::Value;
using StateRecovery::Copies;

constexpr std::string_view USER_TYPE = "userType", TUTORIAL_STEP = "currentTutorialStep";
constexpr std::string_view USER_TYPES[] = {"", "new", "existing",
                                           "migrated"};  // ordered by progress in the tutorials

// For each scene or sticker, takes the record of the copy with more progress.
Value furtherEach(const Copies& copies, auto&& placeOf) {
    Value merged = copies.offered.isObject() ? copies.offered : Value::object();
    for (const auto& [id, own] : copies.own.members())
        if (placeOf(own) > placeOf(merged[id])) merged.set(id, own);
    return merged;
}

int placeOfScene(const Value& scene) {
    return scene["claimedAt"].toBool() + scene["swapped"].toBool() + scene.isObject();
}

int placeOfSticker(const Value& sticker) {
    return sticker["unlockAnimation"].toBool() + sticker.isObject();
}

// True if this device's copy is further in the tutorials than the backend's. A backend copy that has stickers
// but no user type is treated as "new".
bool learnsHere(const Copies& copies) {
    const auto place = [](const Value& record) {
        return std::ranges::find(USER_TYPES, record[USER_TYPE].text()) - std::begin(USER_TYPES);
    };
    const bool isUndecided = copies.offered[USER_TYPE].isNothing() && !copies.offered[STICKERS].empty();
    return place(copies.own) > (isUndecided ? 1 : place(copies.offered));
}

// The merged record gets a later timestamp than both copies, so that neither counts as newer.
Value merge(const Copies& copies) {
    const Value& learner = learnsHere(copies) ? copies.own : copies.offered;
    Value merged = StateRecovery::further(copies);
    merged.set(DIORAMAS, furtherEach(copies[DIORAMAS], placeOfScene))
        .set(STICKERS, furtherEach(copies[STICKERS], placeOfSticker))
        .set(USER_TYPE, learner[USER_TYPE])
        .set(TUTORIAL_STEP, learner[TUTORIAL_STEP]);
    if (merged[LAST_SAVED_TIME].toInt64() != 0)
        merged.set(LAST_SAVED_TIME, merged[LAST_SAVED_TIME].toInt64() + 1);

    // Only records of the star form still owe their pending rewards. A record without a save time comes from
    // the timed form, which has already granted them.
    Value owed = Value::array();
    for (const Value& record : {copies.offered, copies.own})
        if (record[LAST_SAVED_TIME].toInt64() != 0)
            for (const Value& reward : record[PENDING_REWARDS].elements()) owed.add(reward);
    return merged.set(PENDING_REWARDS, owed);
}

const StateRecovery::Rule HOME{"features.Diorama", merge};
const SavedMembers MEMBERS{"features.Diorama",
                           {{"*", Take::ByRule},
                            {"dioramas", Take::ByRule, When::Noted},
                            {"stickers", Take::ByRule, When::Noted},
                            {"currentDioramaStartTime", Take::ByRule, When::Noted},
                            {"dioramaLastSavedTime", Take::ByRule, When::Noted}}};

}  // namespace
}  // namespace game

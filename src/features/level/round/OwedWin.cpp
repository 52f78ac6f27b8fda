#include "features/level/round/OwedWin.h"

#include "services/Singleton.h"
#include "services/player/SavedMembers.h"
#include "services/player/User.h"
#include "services/player/UserData.h"

namespace game {

using namespace UserData;

static const SavedMembers MEMBERS{"features.Misc", {{DM_OWED_WIN, Take::ThisDevice, When::Noted}}};

void fromValue(const rt::Value& value, OwedWin::Deed& deed) {
    deed = {value[0].toString(), value[1].toString(), value[2].toInt()};
}

rt::Value toValue(const OwedWin::Deed& deed) {
    return rt::Value::array({deed.objectType, deed.questType, deed.count});
}

const rt::FieldList& OwedWin::fields() {
    static const rt::FieldList list{{"level", &OwedWin::level},
                                    {"source", &OwedWin::source},
                                    {"sourceType", &OwedWin::sourceType},
                                    {"time", &OwedWin::time},
                                    {"map", &OwedWin::map},
                                    {"event", &OwedWin::event},
                                    {"movesForTheBonus", &OwedWin::movesForTheBonus},
                                    {"quests", &OwedWin::quests},
                                    {"tokens", &OwedWin::tokens},
                                    {"tokensOfTheBonus", &OwedWin::tokensOfTheBonus},
                                    {"tokenName", &OwedWin::tokenName},
                                    {"tokensSeen", &OwedWin::tokensSeen},
                                    {"countsForTheRace", &OwedWin::countsForTheRace}};
    return list;
}

std::optional<OwedWin> OwedWin::saved() {
    const rt::Value saved = Singleton::user().getFeatureData(F_MISC, DM_OWED_WIN);
    return saved.isObject() ? std::optional(rt::readRecord<OwedWin>(saved)) : std::nullopt;
}

void OwedWin::save() const {
    Singleton::user().setFeatureData(F_MISC, DM_OWED_WIN, rt::writeRecord(*this));
}

void OwedWin::forget() {
    Singleton::user().setFeatureData(F_MISC, DM_OWED_WIN, nullptr);
}

}  // namespace game

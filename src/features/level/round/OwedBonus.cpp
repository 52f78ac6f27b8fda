#include "features/level/round/OwedBonus.h"

#include "features/level/round/BoardService.h"
#include "features/quests/GenericQuestManager.h"
#include "features/quests/RequirementType.h"
#include "features/story/Narrative.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"
#include "services/player/SavedMembers.h"
#include "services/player/StateRecovery.h"
#include "services/player/User.h"
#include "services/player/UserData.h"
#include "services/worlds/LevelDictionary.h"

namespace game {

using namespace UserData;

namespace {

// Older versions saved a single record instead of a list.
rt::Value listOf(const rt::Value& saved) {
    return saved.isObject() ? rt::Value::array({saved}) : saved;
}

rt::Value thoseOfBoth(const StateRecovery::Copies& copies) {
    return StateRecovery::further({listOf(copies.own), listOf(copies.offered), {}});
}

const SavedMembers MEMBERS{"features.Misc", {{DM_OWED_BONUS, Take::ByRule}}};
const StateRecovery::Rule RULE{"features.Misc.owedBonus", thoseOfBoth};

}  // namespace

const rt::FieldList& OwedBonus::fields() {
    static const rt::FieldList list{{"level", &OwedBonus::level},   {"mapLevel", &OwedBonus::mapLevel},
                                    {"score", &OwedBonus::score},   {"moves", &OwedBonus::moves},
                                    {"tokens", &OwedBonus::tokens}, {"tokenName", &OwedBonus::tokenName}};
    return list;
}

void OwedBonus::change(const OwedBonus& now) {
    const rt::Value before = rt::writeRecord(std::exchange(*this, now));
    const rt::Value saved = listOf(Singleton::user().getFeatureData(F_MISC, DM_OWED_BONUS));
    rt::Value all = rt::Value::array();
    for (const rt::Value& owed : saved.elements())
        if (owed != before) all.add(owed);
    if (level != 0) all.add(rt::writeRecord(*this));
    Singleton::user().setFeatureData(F_MISC, DM_OWED_BONUS, all.size() == 0 ? nullptr : all);
}

void OwedBonus::settle() {
    const rt::Value all = listOf(Singleton::user().getFeatureData(F_MISC, DM_OWED_BONUS));
    if (!all.isArray()) return;
    Singleton::gs().saveSoon();
    Singleton::user().setFeatureData(F_MISC, DM_OWED_BONUS, nullptr);
    for (const rt::Value& owed : all.elements()) rt::readRecord<OwedBonus>(owed).pay();
}

// The bonus is random, and the player has not seen its result, so a new one is drawn.
void OwedBonus::pay() const {
    User& user = Singleton::user();
    // countLate() below also counts for the season's quests. The first call of seasonalNarrativeManager()
    // adds them to the quest manager, so this line must come first.
    Singleton::seasonalNarrativeManager().payLateTokens(tokens, tokenName);
    const LevelDef* played = BootstrapConfig::getLevelDictionary().load(level);
    if (!played || moves == 0) return;

    const int before = user.getLevelScore(mapLevel);
    user.newLevelScore(mapLevel, score + BoardService::instance().drawEndGameBonus(*played, moves));
    if (const int more = user.getLevelScore(mapLevel) - before; more > 0)
        Singleton::questManager().countLate(
            {{level, RequirementType::OBJ_TYPE_SCORE, RequirementType::QST_TYPE_SCORE, more}});
}

}  // namespace game

#include "features/level/round/OwedBonus.h"

#include "features/level/round/BoardService.h"
#include "features/quests/GenericQuestManager.h"
#include "features/quests/RequirementType.h"
#include "features/story/Narrative.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"
#include "services/player/SavedMembers.h"
#include "services/player/User.h"
#include "services/player/UserData.h"
#include "services/worlds/LevelDictionary.h"
#include "services/worlds/UserUtil.h"

namespace game {

using namespace UserData;

static const SavedMembers MEMBERS{"features.Misc", {{DM_OWED_BONUS, Take::ThisDevice}}};

const rt::FieldList& OwedBonus::fields() {
    static const rt::FieldList list{{"level", &OwedBonus::level},   {"mapLevel", &OwedBonus::mapLevel},
                                    {"score", &OwedBonus::score},   {"moves", &OwedBonus::moves},
                                    {"tokens", &OwedBonus::tokens}, {"tokenName", &OwedBonus::tokenName}};
    return list;
}

void OwedBonus::save() const {
    Singleton::user().setFeatureData(F_MISC, DM_OWED_BONUS, rt::writeRecord(*this));
}

void OwedBonus::forget() {
    Singleton::user().setFeatureData(F_MISC, DM_OWED_BONUS, nullptr);
}

void OwedBonus::settle() {
    const rt::Value owed = Singleton::user().getFeatureData(F_MISC, DM_OWED_BONUS);
    if (!owed.isObject()) return;
    Singleton::gs().saveSoon();
    forget();
    rt::readRecord<OwedBonus>(owed).pay();
}

// Nobody has seen it, so any that the level may bring will do.
void OwedBonus::pay() const {
    User& user = Singleton::user();
    Singleton::seasonalNarrativeManager().payLateTokens(tokens, tokenName);  // it brings its quests, too
    LevelDictionary& levels = BootstrapConfig::getLevelDictionary();  // home has not loaded its levels yet
    levels.loadLevelFilesToLevelDict(levels.getLevelFiles(UserUtil::getEpisodeNum(level)));
    const LevelDef* played = levels.find(level);
    if (!played || moves == 0) return;

    const int before = user.getLevelScore(mapLevel);
    user.newLevelScore(mapLevel, score + BoardService::instance().drawEndGameBonus(*played, moves));
    if (const int more = user.getLevelScore(mapLevel) - before; more > 0)
        Singleton::questManager().countLate(
            {{level, RequirementType::OBJ_TYPE_SCORE, RequirementType::QST_TYPE_SCORE, more}});
}

}  // namespace game

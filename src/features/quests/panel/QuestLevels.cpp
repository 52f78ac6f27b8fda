#include "features/quests/panel/QuestLevels.h"

#include "board/definitions/ColorConfig.h"
#include "board/model/GameObjectUtil.h"
#include "features/quests/Quest.h"
#include "features/rewards/FirstTryWinManager.h"
#include "runtime/Runtime.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "services/worlds/UserUtil.h"

#include <algorithm>

namespace game {
namespace {

using namespace QuestDifficulty;
using namespace RequirementType;

constexpr std::pair<Word, int> LEVELS_FOR_THE_END[] = {
    {DIFF_EASY, LevelDef::DIFF_MED2}, {DIFF_MED, LevelDef::DIFF_HARD}, {DIFF_HARD, LevelDef::DIFF_SUPERHARD}};

constexpr std::pair<Word, Word> COMES_OUT_OF[] = {{"yogurt", "yogurt_cup"}, {"seed_fruit", "seed"}};

// For these types of quests all levels are equally good, so the player continues with the newest.
constexpr Word FED_BY_ANY_WIN[] = {QST_TYPE_TRIES,      QST_TYPE_WIN_STREAK, QST_TYPE_POWER_UPS_COMBO,
                                   QST_TYPE_ITEM_USAGE, QST_TYPE_SCORE,      QST_TYPE_FIRST_NEW_LEVELS};

constexpr Word FED_BY_WHAT_IS_THERE[] = {QST_TYPE_CREATE, QST_TYPE_DRINK_COLLECTION,
                                         QST_TYPE_COMPLETE_LEVEL_TYPE};

// These pieces turn fruit into their own colour, which may have no other source in the level.
constexpr Word PAINTERS[] = {"color_changer", "fountain", "splasher"};

bool hasPiece(const LevelDef& level, Word type, Word color = "") {
    const auto isIt = [&](const rt::Value& piece) {
        return (piece["type"] == type || piece["id"] == type) && (color.empty() || piece["color"] == color);
    };
    return std::ranges::any_of(level.object_db, isIt) ||
           (color.empty() && std::ranges::count(level.spawn_table, type, &SpawnDef::type));
}

bool yields(const LevelDef& level, Word target) {
    for (const auto& [piece, source] : COMES_OUT_OF)
        if (target == piece && hasPiece(level, source)) return true;
    if (std::ranges::count(ColorConfig::MATCH_COLORS, colorNamed(target)))
        return level.colors.get(target) != 0 ||
               std::ranges::any_of(PAINTERS, [&](Word painter) { return hasPiece(level, painter, target); });
    return hasPiece(level, target) ||
           std::ranges::count(GameObjectUtil::powerupObjects, rt::Name::of(target));
}

bool isOfType(const LevelDef& level, Word mode) {
    if (mode != QST_TYPE_ANY && mode != level.mode) return false;
    return mode != "collect_target" ||
           (!level.goals.empty() && level.goals.front()["object_type"] == "popsicle");
}

// With the first-try rule, a level's stars are final after the first win. Without it, a replay can add some.
bool bringsStars(int level) {
    const FirstTryWinManager& firstTry = Singleton::firstTryWinManager();
    return firstTry.enabledOnLevel(level) ? firstTry.getFirstWinAttempt(level) == 0
                                          : Singleton::user().getLevelStars(level) < 3;
}

}  // namespace

bool QuestLevels::brings(const LevelDef& level, Word questType, Word target) {
    if (questType == QST_TYPE_DRINK_COLLECTION) return yields(level, target);
    return questType != QST_TYPE_COMPLETE_LEVEL_TYPE || isOfType(level, target);
}

bool QuestLevels::fits(const Quest& quest, int levelId) {
    const LevelDef* level = BootstrapConfig::getLevelDictionary().find(levelId);
    const Requirement* wanted = quest.requirement();
    if (!level || !wanted || quest.isComplete() || !wanted->isLevelValid(levelId)) return false;
    if (quest.eoc())
        return std::ranges::count(LEVELS_FOR_THE_END,
                                  std::pair<Word, int>(quest.difficulty(), level->difficulty));

    const User& user = Singleton::user();
    if (wanted->kind() == Requirement::Kind::CompleteWorldRequirement)
        return wanted->minLevel() <= levelId && levelId <= wanted->maxLevel() &&
               UserUtil::getEpisodeNum(levelId) == quest.definition().episode_num;
    if (wanted->objectType() == OBJ_TYPE_STARS) return bringsStars(levelId);
    const std::string& type = quest.definition().quest_type;
    if (std::ranges::count(FED_BY_WHAT_IS_THERE, type)) return brings(*level, type, wanted->objectType());
    return levelId == user.unlockedLevelId() && std::ranges::count(FED_BY_ANY_WIN, type);
}

// Never sends the player back to level 1. Each win there pays like a first win, and a quest should not invite
// the player to collect that pay again and again.
std::optional<int> QuestLevels::choose(const Quest& quest) {
    const int unlocked = Singleton::user().unlockedLevelId();
    std::vector<int> earlier;
    for (const auto& [id, level] : BootstrapConfig::getLevelDictionary().levels())
        if (id > 1 && id < unlocked && fits(quest, id)) earlier.push_back(id);
    if (!earlier.empty()) return rt::runtime().random().pick(earlier);

    const auto worlds = BootstrapConfig::getEpisodeConfig();
    const EpisodeDef* world = worlds->find(UserUtil::getEpisodeNum(unlocked));
    for (int id = unlocked; id <= (world ? world->maxLevel() : unlocked); ++id)
        if (fits(quest, id)) return unlocked;
    return std::nullopt;
}

}  // namespace game

#include "features/story/seasonal/NarrativeQuestManager.h"

#include "data/Log.h"
#include "features/quests/GenericQuestManager.h"
#include "features/story/seasonal/SeasonalNarrativeManager.h"
#include "runtime/Runtime.h"
#include "services/gs/GS.h"
#include "services/player/SavedMembers.h"
#include "services/player/User.h"
#include "services/player/UserData.h"

namespace game {
namespace {

using rt::Value;
using Restore = GenericQuestManager::Restore;

constexpr rt::Logger LOG = rt::getLogger("NarrativeQuests");
constexpr std::string_view LAST_UPDATE_CODE = "lastUpdateCode", QUESTS_SHOWN = "questsShown";

const SavedMembers QUESTS{"features.Narrative",
                          {{"Easy*", Take::Offered},
                           {"Medium*", Take::Offered},
                           {"Hard*", Take::Offered},
                           {"lastTimeClaimed*", Take::Offered},
                           {"lastTimeClaimed*.date", Take::Offered, When::Done},
                           {QUESTS_SHOWN, Take::Further},
                           {LAST_UPDATE_CODE, Take::Offered}}};

Value saved(std::string_view member) {
    return Singleton::user().getFeatureData(UserData::F_NARRATIVE, member);
}

void store(std::string_view member, Value value) {
    Singleton::user().setFeatureData(UserData::F_NARRATIVE, member, std::move(value));
}

// A quest that could never be completed is logged and dropped.
std::optional<NarrativeQuestVO> definitionOf(const Value& row) {
    if (!row.has("difficulty")) return std::nullopt;
    auto definition = rt::readRecord<NarrativeQuestVO>(row);
    if (rt::make<NarrativeQuest>(definition)->requirement()) return definition;
    LOG.warn("The story's quest \"%s\" is left out: it has the unknown type \"%s\"", definition.id.c_str(),
             definition.quest_type.c_str());
    return std::nullopt;
}

bool isASeasonOn() {
    return Singleton::seasonalNarrativeManager().isCurrentSeasonalSeasonActive();
}

}  // namespace

const rt::FieldList& NarrativeQuestVO::fields() {
    using VO = NarrativeQuestVO;
    static const rt::FieldList list{QuestVO::fields(),
                                    {{"tier", &VO::tier},
                                     {"token_reward", &VO::token_reward},
                                     {"reset_quest_cost", &VO::reset_quest_cost},
                                     {"skip_time_cost", &VO::skip_time_cost},
                                     {"time", &VO::time}}};
    return list;
}

Config<NarrativeQuestsConfigVO> NarrativeQuestsConfigVO::get() {
    return BootstrapConfig::getConfig<NarrativeQuestsConfigVO>(ConfigsNames::NARRATIVE_QUESTS_CONFIG);
}

const rt::FieldList& NarrativeQuestsConfigVO::fields() {
    static const rt::FieldList list{{"narrativeQuests", &NarrativeQuestsConfigVO::narrativeQuests},
                                    {"lastUpdate", &NarrativeQuestsConfigVO::lastUpdate}};
    return list;
}

bool NarrativeQuest::update(const QuestTracker& tracker) {
    return isASeasonOn() && Quest::update(tracker);
}

bool NarrativeQuest::failLevel() {
    return isASeasonOn() && Quest::failLevel();
}

// ---- one difficulty ----

NarrativeBaseQuestHandler::NarrativeBaseQuestHandler(std::string_view difficulty, Pool pool) {
    setDifficulty(difficulty);
    const Value savedPool = pool == Pool::AsSaved ? saved(_poolMember) : Value();
    for (const auto& [place, row] : savedPool.members())
        if (auto definition = definitionOf(row)) _pool.push_back(std::move(*definition));

    _current = definitionOf(saved(_questMember));
    if (_current) {
        _lastTimeClaimed = saved(_claimMember)["date"].toInt64();
        Singleton::questManager().addExternalQuest(rt::make<NarrativeQuest>(*_current), Restore::Yes);
    } else {
        updateQuest();
    }
    setQuestArrays();
    if (pool == Pool::Anew) savePool();  // or the next start would load the old pool
}

void NarrativeBaseQuestHandler::setDifficulty(std::string_view difficulty) {
    _difficulty = difficulty;
    _poolMember = _difficulty + "Quests";
    _claimMember = "lastTimeClaimed" + _difficulty + "Quest";
    _questMember = _difficulty + "ActualQuest";
}

void NarrativeBaseQuestHandler::setQuestArrays() {
    if (!_pool.empty()) return;
    const Config<NarrativeQuestsConfigVO> config = NarrativeQuestsConfigVO::get();
    for (const auto& [key, row] : config->narrativeQuests.members()) {
        if (row["difficulty"].text() != _difficulty) continue;
        if (auto definition = definitionOf(row)) _pool.push_back(std::move(*definition));
    }
}

// A quest that is drawn again starts from 0. A new pool also holds the quest that is being replaced, but the
// player may have paid for another one, so it is drawn only if it is the only one.
void NarrativeBaseQuestHandler::updateQuest() {
    setQuestArrays();
    const std::string replaced = _current ? _current->id : "";
    _current.reset();
    if (_pool.empty()) return;
    const auto same = std::ranges::partition(_pool, [&](const auto& quest) { return quest.id != replaced; });
    const int others = int(same.begin() - _pool.begin());
    // Uses a generator of its own, because a draw from the game's generator would change the next board.
    rt::Random dice(std::uint64_t(rt::now()) + std::hash<std::string>()(_difficulty));
    const auto drawn = _pool.begin() + dice.below(std::max(others, 1));
    _current = std::move(*drawn);
    _pool.erase(drawn);

    setLastTimeClaimed(0);
    savePool();
    store(_questMember, _current->data);
    Singleton::questManager().resetExternalQuestSave(*_current);
    Singleton::questManager().addExternalQuest(rt::make<NarrativeQuest>(*_current), Restore::No);
}

void NarrativeBaseQuestHandler::savePool() const {
    Value rows = Value::object();
    for (const NarrativeQuestVO& definition : _pool) rows.set(std::to_string(rows.size()), definition.data);
    store(_poolMember, rows);
}

void NarrativeBaseQuestHandler::setLastTimeClaimed(rt::Milliseconds time) {
    _lastTimeClaimed = time;
    store(_claimMember, Value::object({{"date", time}}));
}

Quest* NarrativeBaseQuestHandler::getQuest() const {
    return _current ? Singleton::questManager().getExternalQuest(_current->id) : nullptr;
}

rt::Milliseconds NarrativeBaseQuestHandler::getTimeLeft() const {
    return _lastTimeClaimed + (_current ? _current->time : 0) - rt::now();
}

void NarrativeBaseQuestHandler::finishQuest() {
    Singleton::gs().saveSoon();
    setLastTimeClaimed(rt::now());
}

void NarrativeBaseQuestHandler::refreshActualQuest() {
    Singleton::gs().saveSoon();
    if (_current) Singleton::questManager().removeExternalQuest(_current->id);
    updateQuest();
}

// ---- all three ----

void NarrativeQuestManager::init() {
    const int version = NarrativeQuestsConfigVO::get()->lastUpdate;
    const bool isNewer = version > saved(LAST_UPDATE_CODE).toInt();
    if (isNewer) store(LAST_UPDATE_CODE, version);

    for (const auto& [difficulty, old] : std::exchange(_handlers, {}))
        if (old.getQuestVO()) Singleton::questManager().removeExternalQuest(old.getQuestVO()->id);
    for (const Difficulty difficulty : DIFFICULTIES)
        _handlers.try_emplace(difficulty, difficulty, isNewer ? Handler::Pool::Anew : Handler::Pool::AsSaved);
}

void NarrativeQuestManager::countFromNow() {
    if (saved(QUESTS_SHOWN).toBool()) return;
    Singleton::gs().saveSoon();
    store(QUESTS_SHOWN, true);
    for (const auto& [difficulty, one] : _handlers)
        if (one.getQuestVO()) Singleton::questManager().resetExternalQuestSave(*one.getQuestVO());
}

const rt::OrderedMap<rt::Ref<Quest>>& NarrativeQuestManager::getCurrentQuests() const {
    return Singleton::questManager().getExternalQuests();
}

bool NarrativeQuestManager::isClaimable(Difficulty difficulty) {
    const Quest* quest = getQuest(difficulty);
    return quest && quest->isComplete() && !isClaimed(difficulty);
}

bool NarrativeQuestManager::hasUnclaimedQuest() {
    return std::ranges::any_of(DIFFICULTIES, [this](Difficulty each) { return isClaimable(each); });
}

}  // namespace game

// The three side quests of the seasonal story, one of each difficulty. They make progress only while a
// seasonal season is active. A claimed quest pays tokens, and then pauses for a while.
#pragma once
#include "features/quests/Quest.h"

#include <array>

namespace game {

struct NarrativeQuestVO : QuestVO {
    int tier = 0;
    int token_reward = 0;
    int reset_quest_cost = 0, skip_time_cost = 0;
    rt::Milliseconds time = 200'000;  // how long the quest's card pauses after a claim
    rt::Value data;                   // the configured definition, which is also saved

    static const rt::FieldList& fields();
    void afterRead(const rt::Value& document) { data = document; }
};

struct NarrativeQuestsConfigVO {
    rt::Value narrativeQuests;  // key -> definition
    int lastUpdate = 0;         // raise it to refill the pools of definitions

    static Config<NarrativeQuestsConfigVO> get();
    static const rt::FieldList& fields();
};

class NarrativeQuest : public Quest {
public:
    explicit NarrativeQuest(const NarrativeQuestVO& definition)
        : Quest(definition), _tokens(definition.token_reward) {}
    bool update(const QuestTracker&) override;
    bool failLevel() override;
    void rollForReward() override { _rewards = {rewardNamed("seasonal_token", _tokens)}; }

private:
    int _tokens;
};

// The quest of one difficulty, and the pool from which the next one is picked. An empty pool is refilled.
class NarrativeBaseQuestHandler {
public:
    static constexpr std::string_view NARRATIVE_QUEST_EASY = "Easy", NARRATIVE_QUEST_MEDIUM = "Medium",
                                      NARRATIVE_QUEST_HARD = "Hard";
    enum class Pool { AsSaved, Anew };
    NarrativeBaseQuestHandler(std::string_view difficulty, Pool);

    const NarrativeQuestVO* getQuestVO() const { return _current ? &*_current : nullptr; }
    Quest* getQuest() const;
    const std::vector<NarrativeQuestVO>& getAvailableQuest() const { return _pool; }

    bool isClaimed() const { return _lastTimeClaimed != 0; }
    rt::Milliseconds getTimeLeft() const;  // until the next quest
    void finishQuest();
    void refreshActualQuest();

private:
    void setDifficulty(std::string_view);
    void setQuestArrays();
    void updateQuest();
    void setLastTimeClaimed(rt::Milliseconds);
    void savePool() const;

    std::string _difficulty, _poolMember, _claimMember, _questMember;
    std::vector<NarrativeQuestVO> _pool;
    std::optional<NarrativeQuestVO> _current;  // no value if the difficulty has no definitions
    rt::Milliseconds _lastTimeClaimed = 0;
};

class NarrativeQuestManager : public rt::Object {
public:
    using Handler = NarrativeBaseQuestHandler;
    using Difficulty = std::string_view;
    static constexpr std::array DIFFICULTIES{Handler::NARRATIVE_QUEST_EASY, Handler::NARRATIVE_QUEST_MEDIUM,
                                             Handler::NARRATIVE_QUEST_HARD};

    void init();
    void countFromNow();  // called when the player first sees the quests: resets their counts

    const NarrativeQuestVO* getQuestVO(Difficulty of) { return handler(of).getQuestVO(); }
    Quest* getQuest(Difficulty of) { return handler(of).getQuest(); }
    const std::vector<NarrativeQuestVO>& getAvailableQuest(Difficulty of) {
        return handler(of).getAvailableQuest();
    }
    const rt::OrderedMap<rt::Ref<Quest>>& getCurrentQuests() const;

    bool isClaimable(Difficulty);
    bool hasUnclaimedQuest();
    bool isClaimed(Difficulty of) { return handler(of).isClaimed(); }
    rt::Milliseconds getTimeLeft(Difficulty of) { return handler(of).getTimeLeft(); }
    void finishQuest(Difficulty of) { handler(of).finishQuest(); }
    void refreshActualQuest(Difficulty of) { handler(of).refreshActualQuest(); }

private:
    Handler& handler(Difficulty of) { return _handlers.at(of); }

    std::map<Difficulty, Handler> _handlers;
};

}  // namespace game

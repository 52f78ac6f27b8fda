#pragma once
#include "features/quests/Quest.h"

namespace game {

struct CollectionsConfigVO;

// The part of the quest manager that the quest log uses.
class IQuestManager {
public:
    // The place in a set for which a quest is drawn.
    struct Slot {
        const Quest* previous = nullptr;
        std::vector<std::string> viewed;  // ids of quests that were offered recently
        bool needsProgressionQuest = false;
    };

    virtual const std::vector<QuestVO>& getQuestsDef() const = 0;
    virtual const QuestVO* getQuestDef(std::string_view id) const = 0;

    virtual const Quests& getActiveQuests() const = 0;
    virtual Quest* getActiveQuest(std::string_view id) const = 0;
    virtual void addQuest(Quest&) = 0;
    virtual void addQuests(const Quests&) = 0;
    virtual void removeQuest(const Quest&) = 0;
    virtual void removeAllQuests() = 0;  // called before a new set

    // Returns null if there is nothing to draw. A set never has the same quest twice.
    virtual rt::Ref<Quest> getNewEasyQuest(const Slot&) = 0;
    virtual rt::Ref<Quest> getNewMediumQuest(const Slot&) = 0;
    virtual rt::Ref<Quest> getNewHardQuest(const Slot&) = 0;

    virtual Config<CollectionsConfigVO> getCollectionsConfig() const = 0;
    virtual Config<GenericQuestConfig> getQuestConfig() const = 0;

protected:
    ~IQuestManager() = default;
};

}  // namespace game

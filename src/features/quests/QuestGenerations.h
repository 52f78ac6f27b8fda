// The two generations of timed quests. "questV2" of CollectionsConfig chooses one, for the whole run.
#pragma once
#include "features/quests/GenericQuestManager.h"

namespace game {

// After a success the player gets a quest that fewer players complete, after a failure an easier one. Prizes
// that are not claimed in time are lost.
class QuestsManager : public GenericQuestManager {
public:
    static constexpr rt::Name NAME = "QuestsManager";

    Config<GenericQuestConfig> getQuestConfig() const override { return QuestConfigVO::get(); }
    Config<rt::OrderedMap<LootTable>> lootConfigDefinition() const override;
    void resetAllQuests() override;

private:
    Text lootSection() const override { return "definitions"; }
    std::optional<QuestVO> nextUnlockedQuest(const std::vector<QuestVO>&, const Difficulty&,
                                             const Slot&) override;
};

// Draws by weight. Only one quest of a set pays gems, and the later sets of a day pay less. When a set
// expires, its completed quests are paid.
class QuestManagerV2 : public GenericQuestManager {
public:
    static constexpr rt::Name NAME = "QuestManagerV2";
    static constexpr std::string_view VIDEO_ZONE = "QuestFinish";

    Config<GenericQuestConfig> getQuestConfig() const override { return QuestConfigVO2::get(); }
    Config<rt::OrderedMap<LootTable>> lootConfigDefinition() const override;
    void resetAllQuests() override;
    void tellWhatIsPast() override;

private:
    Text lootSection() const override { return "questsV2"; }
    std::optional<QuestVO> nextUnlockedQuest(const std::vector<QuestVO>&, const Difficulty&,
                                             const Slot&) override;
    std::vector<QuestVO> unlikeTheSet(std::vector<QuestVO>) const;
    std::optional<QuestVO> drawByWeight(const std::vector<QuestVO>&, const Slot&) const;
    std::optional<QuestVO> drawAnyway(std::vector<QuestVO>) const;
    std::optional<QuestVO> fallbackFor(const Difficulty&) const;
    bool paysGems(const QuestVO&) const;
    void showPendingRewards(const Rewards&, std::size_t firstUnloaded = 0);
};

}  // namespace game

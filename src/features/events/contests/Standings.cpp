#include "features/events/contests/Standings.h"

#include "services/Singleton.h"

namespace game {

using rt::Value;

static Rewards validated(const Rewards& rewards) {
    return Singleton::rewardGeneralSystem().validateRewardFromRewards(rewards, Rewarder::SRC_EVENT);
}

Rewards validatedRewards(const Value& written) {
    return validated(EventGoalDef::from(Value().set("rewards", written)).rewards);
}

void ValidatedGoals::set(std::vector<EventGoalDef> written) {
    _validated = _written = std::move(written);
    _mask.reset();
}

const std::vector<EventGoalDef>& ValidatedGoals::get() const {
    if (_written.empty()) return _validated;
    const std::string mask = Singleton::rewardGeneralSystem().getCacheMask();
    if (std::exchange(_mask, mask) != mask)
        for (std::size_t i = 0; i < _written.size(); ++i)
            _validated[i].rewards = validated(_written[i].rewards);
    return _validated;
}

void Standings::readMilestones(const Value& table, std::string_view scoreKey, std::string_view idPrefix) {
    std::vector<EventGoalDef> goals;
    for (const Value& row : table.elements()) {
        const std::string id =
            std::string(idPrefix).append("milestone_").append(std::to_string(goals.size()));
        goals.push_back(EventGoalDef::from(Value(row).set("id", id).set("amount", row[scoreKey])));
    }
    _milestones.set(std::move(goals));
}

Rewards Standings::getRewardsForRank(int rank) const {
    Value due = Value::array();
    for (const Value& row : _rankTable.elements()) {
        const int to = row["to"].toInt(-1);
        if (rank < 0 || rank < row["from"].toInt() || (to != -1 && rank >= to)) continue;
        for (const Value& reward : row["rewards"].elements()) due.add(reward);
    }
    return validatedRewards(due);
}

std::vector<int> Standings::tierBounds() const {
    std::vector<int> bounds = rankPlacement;
    std::ranges::sort(bounds);
    return bounds;
}

std::optional<std::size_t> Standings::tierOf(int rank) const {
    const auto better =
        std::size_t(std::ranges::count_if(rankPlacement, [rank](int bound) { return bound < rank; }));
    return better < rankPlacement.size() ? std::optional(better) : std::nullopt;
}

const rt::FieldList& Standings::fields() {
    using R = Standings;
    static const rt::FieldList list{{"user", &R::user},
                                    {"users", &R::users},
                                    {"rankPlacement", &R::rankPlacement},
                                    {"positions", &R::positions},
                                    {"finalRewards", &R::finalRewards}};
    return list;
}

}  // namespace game

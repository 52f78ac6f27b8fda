#include "features/level/config/LevelFlowConfigs.h"

#include "features/rewards/Rewards.h"
#include "runtime/Runtime.h"

namespace game {

// ---- extra moves ----

int DBAdditionConfigVO::movesFor(int fails) const {
    int moves = 0;
    for (const Step& step : thresholdArray) {
        if (step.threshold > fails) break;
        moves = step.moves;
    }
    return moves;
}

Config<DBAdditionConfigVO> DBAdditionConfigVO::get() {
    return BootstrapConfig::getMappedConfig<DBAdditionConfigVO>("DBAdditionConfig");
}

const rt::FieldList& DBAdditionConfigVO::Step::fields() {
    static const rt::FieldList list{{"threshold", &Step::threshold}, {"moves", &Step::moves}};
    return list;
}

const rt::FieldList& DBAdditionConfigVO::fields() {
    static const rt::FieldList list{{"thresholdArray", &DBAdditionConfigVO::thresholdArray}};
    return list;
}

// ---- the advert's reward ----

namespace {

using VideoAds = PostGameVideoAdConfigVO;

const VideoAds::Entry* draw(const VideoAds::Entries& entries) {
    int total = 0;
    for (const VideoAds::Entry& entry : entries) total += entry.weight;
    double ticket = rt::runtime().random().uniform() * total;
    for (const VideoAds::Entry& entry : entries) {
        if (ticket <= entry.weight) return &entry;
        ticket -= entry.weight;
    }
    return nullptr;
}

double amountOf(const VideoAds::Entry& entry) {
    if (!entry.amount.isArray()) return entry.amount.toDouble();
    return std::floor(
        rt::runtime().random().between(entry.amount[0].toDouble(), entry.amount[1].toDouble() + 1));
}

}  // namespace

std::optional<RewardDef> VideoAds::getReward(std::string_view kind) const {
    constexpr int MOST_DRAWS = 50;
    const auto ofTheKind = rt::readRecord<Entries>(rt::writeRecord(*this)[kind]);  // `kind` names a field
    const Entries* entries = ofTheKind.empty() ? &common : &ofTheKind;

    for (int i = 0; i < MOST_DRAWS; ++i, entries = &common) {
        const Entry* entry = draw(*entries);
        if (!entry) continue;
        const double amount = amountOf(*entry);
        RewardDef reward = rewardNamed(entry->type, amount);
        reward.replacement = entry->replacement;
        if (!Singleton::rewardGeneralSystem().canBeWon(reward)) continue;
        auto valid = Singleton::rewardGeneralSystem().validateRewardFromRewardDef(reward);
        valid->amount = amount;  // a replacement gets the same amount
        return valid;
    }
    return std::nullopt;
}

Config<VideoAds> VideoAds::get() {
    return BootstrapConfig::getConfig<VideoAds>("PostGameVideoAdConfig");
}

const rt::FieldList& VideoAds::Entry::fields() {
    static const rt::FieldList list{{"type", &Entry::type},
                                    {"weight", &Entry::weight},
                                    {"amount", &Entry::amount},
                                    {"replacement", &Entry::replacement}};
    return list;
}

const rt::FieldList& VideoAds::fields() {
    static const rt::FieldList list{
        {"common", &VideoAds::common},
        {"BnB", &VideoAds::BnB},
        {"TheDizzyOff", &VideoAds::TheDizzyOff},
        {"WetAndWild", &VideoAds::WetAndWild},
        {"FoodTruckWars", &VideoAds::FoodTruckWars},
        {"TeamVsTeam", &VideoAds::TeamVsTeam},
        {"PvpCollection", &VideoAds::PvpCollection},
        {"WeekendLeague", &VideoAds::WeekendLeague},
    };
    return list;
}

// ---- fewer moves for everyone ----

const rt::FieldList& EveryoneHardStageVO::fields() {
    static const rt::FieldList list{
        {"global_moves_to_reduce", &EveryoneHardStageVO::global_moves_to_reduce},
        {"duration", &EveryoneHardStageVO::duration},
        {"description", &EveryoneHardStageVO::description},
        {"moves_by_level", &EveryoneHardStageVO::moves_by_level},
    };
    return list;
}

Config<EveryoneHardConfigVO> EveryoneHardConfigVO::get() {
    return BootstrapConfig::getConfig<EveryoneHardConfigVO>("EveryoneHardConfig");
}

const rt::FieldList& EveryoneHardConfigVO::fields() {
    static const rt::FieldList list{
        {"ab", &EveryoneHardConfigVO::ab},
        {"enabled", &EveryoneHardConfigVO::enabled},
        {"starting_level", &EveryoneHardConfigVO::starting_level},
        {"difficulties_to_exclude", &EveryoneHardConfigVO::difficulties_to_exclude},
        {"levels_to_exclude", &EveryoneHardConfigVO::levels_to_exclude},
        {"stages", &EveryoneHardConfigVO::stages},
    };
    return list;
}

void fromValue(const rt::Value& document, EveryoneHardConfigVO& config) {
    rt::Value filled = rt::Value::object();
    for (const auto& [key, member] : document.members())
        if (member != "") filled.set(key, member);
    EveryoneHardConfigVO::fields().read(filled, &config);
}

// ---- quality of life ----

Config<QoLConfigVO> QoLConfigVO::get() {
    return BootstrapConfig::getConfig<QoLConfigVO>("QoLConfig");
}

const rt::FieldList& QoLConfigVO::fields() {
    static const rt::FieldList list{{"ab", &QoLConfigVO::ab},
                                    {"lemur", &QoLConfigVO::lemur},
                                    {"speedKing", &QoLConfigVO::speedKing},
                                    {"shakeBoard", &QoLConfigVO::shakeBoard}};
    return list;
}

}  // namespace game

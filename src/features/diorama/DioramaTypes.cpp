#include "features/diorama/DioramaTypes.h"

#include "services/Singleton.h"
#include "services/assets/DLCManager.h"
#include "services/config/ConfigsNames.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/User.h"

#include <algorithm>

namespace game {

std::vector<std::string> IDioramaDef::assets() const {
    const Config<StickersConfigVO> config = StickersConfigVO::get();
    std::vector<std::string> scenes{dioramaBackgroundAsset()};
    for (const std::string& sticker : stickersIds()) {
        const auto atlas = config->stickers.find(sticker);
        if (atlas != config->stickers.end() && !std::ranges::count(scenes, atlas->second))
            scenes.push_back(atlas->second);
    }
    return scenes;
}

bool IDioramaDef::isDownloaded() const {
    return Singleton::dlcManager().isDioramaDownloaded(*this);
}

bool DLCManager::isDioramaDownloaded(const IDioramaDef& diorama) const {
    const std::vector<std::string> assets = diorama.assets();
    const auto isHere = [this](const std::string& atlas) { return isAtlasDownloaded(atlas); };
    return hasPicture(assets.front()) && std::all_of(assets.begin() + 1, assets.end(), isHere);
}

Config<StickersConfigVO> StickersConfigVO::get() {
    return BootstrapConfig::getConfig<StickersConfigVO>(ConfigsNames::STICKERS_CONFIG);
}

const rt::FieldList& StickersConfigVO::fields() {
    static const rt::FieldList list{{"stickers", &StickersConfigVO::stickers}};
    return list;
}

DioramaProgressionSettings DioramaProgressionSettings::get() {
    const rt::Value written = BootstrapConfig::getFeaturesConfig()->dioramaProgression;
    return rt::readRecord<DioramaProgressionSettings>(written.isObject() ? written : rt::Value::object());
}

const rt::FieldList& DioramaProgressionSettings::fields() {
    using S = DioramaProgressionSettings;
    static const rt::FieldList list{{"enabled", &S::enabled},
                                    {"maxSnapshotAvailable", &S::maxSnapshotAvailable},
                                    {"prevSnapshotNewContent", &S::prevSnapshotNewContent},
                                    {"dlcLayout", &S::dlcLayout},
                                    {"dlcAsset", &S::dlcAsset}};
    return list;
}

namespace DioramaRecord {
namespace {

constexpr std::string_view FEATURE = "Diorama", PAID = "paidDioramas";

}  // namespace

rt::Value get(std::string_view member) {
    return Singleton::user().getFeatureData(FEATURE, member);
}

void set(std::string_view member, rt::Value value) {
    Singleton::user().setFeatureData(FEATURE, member, std::move(value));
}

std::vector<RewardDef> pendingRewards() {
    const rt::Value saved = get(PENDING_REWARDS);
    std::vector<RewardDef> rewards;
    for (const rt::Value& record : saved.elements()) {
        if (!record.isObject()) continue;
        rewards.push_back(rt::readRecord<RewardDef>(record));
        rewards.back().convertToFull();
    }
    return rewards;
}

void setPendingRewards(const std::vector<RewardDef>& rewards) {
    rt::Value records = rt::Value::array();
    for (const RewardDef& reward : rewards) records.add(reward.toJSONObject());
    set(PENDING_REWARDS, records);
}

bool wasPaid(int dioramaId) {
    return get(PAID)[std::to_string(dioramaId)].toBool();
}

void setPaid(int dioramaId, bool paid) {
    set(PAID, get(PAID).set(std::to_string(dioramaId), paid));
}

void forgetPayments() {
    set(PAID, rt::Value::object());
}

}  // namespace DioramaRecord

}  // namespace game

#include "features/album/AlbumConfig.h"

#include "data/MathUtil.h"
#include "runtime/Runtime.h"
#include "services/config/FeaturesConfigVO.h"

namespace game {
namespace {

rt::OrderedMap<Rewards> rewardLists(const rt::Value& lists) {
    rt::OrderedMap<Rewards> parsed;
    for (const auto& [id, rows] : lists.members()) parsed[id] = parseGSRewards(rows);
    return parsed;
}

}  // namespace

std::optional<HoloConversion> StickersCollectionExtraConfigVO::conversionOf(std::string_view rarity) {
    const auto config = get();
    const HoloConversion* conversion = config->holoConversions.find(std::string(rarity).append("_holo"));
    return conversion ? std::optional(*conversion) : std::nullopt;
}

void fromValue(const rt::Value& document, PageRewardsConfigVO& config) {
    config.rewards = rewardLists(document);
}

void fromValue(const rt::Value& document, ChestConfigVO& config) {
    config.chests = rewardLists(document["chests"]);
    rt::fromValue(document["dropRates"], config.dropRates);
}

std::optional<Rewards> ChestConfigVO::getChestFromRarity(std::string_view rarity) const {
    std::vector<Rewards> matching;
    for (const auto& [id, contents] : chests)
        if (id.substr(0, id.find('_')) == rarity) matching.push_back(contents);
    return rt::MathUtil::randomSelect(rt::runtime().random(), matching);
}

AlbumSettings AlbumSettings::get() {
    auto settings = rt::readRecord<AlbumSettings>(BootstrapConfig::getFeaturesConfig()->album);
    if (settings.milestoneRewardAmount <= 0) settings.milestoneRewardAmount = MILESTONE_DEFAULT_VALUE;
    return settings;
}

std::string AlbumSettings::packId(std::string_view name) {
    if (StickersCollectionExtraConfigVO::get()->stickerPacksRarity.contains(name)) return std::string(name);
    return get().parseStickersPackNameObject.get(name);
}

std::string AlbumSettings::packDisplayName(std::string_view name) {
    const AlbumSettings settings = get();
    for (const auto& [displayName, id] : settings.parseStickersPackNameObject)
        if (id == name) return displayName;
    return std::string(name);
}

Config<StickersCollectionConfigVO> StickersCollectionConfigVO::get() {
    return BootstrapConfig::getConfig<StickersCollectionConfigVO>(ConfigsNames::STICKERS_COLLECTION_CONFIG);
}

Config<StickersCollectionExtraConfigVO> StickersCollectionExtraConfigVO::get() {
    return BootstrapConfig::getConfig<StickersCollectionExtraConfigVO>(
        ConfigsNames::STICKERS_COLLECTION_EXTRA_CONFIG);
}

Config<AlbumConfigVO> AlbumConfigVO::get() {
    return BootstrapConfig::getConfig<AlbumConfigVO>(ConfigsNames::ALBUM_CONFIG);
}

Config<PageRewardsConfigVO> PageRewardsConfigVO::get() {
    return BootstrapConfig::getConfig<PageRewardsConfigVO>(ConfigsNames::PAGE_REWARDS_CONFIG);
}

Config<ChestConfigVO> ChestConfigVO::get() {
    return BootstrapConfig::getConfig<ChestConfigVO>(ConfigsNames::CHEST_CONFIG);
}

const rt::FieldList& StickersCollectionConfigVO::fields() {
    static const rt::FieldList list{{"stickers", &StickersCollectionConfigVO::stickers}};
    return list;
}

const rt::FieldList& HoloConversion::fields() {
    static const rt::FieldList list{{"duplicatesNeeded", &HoloConversion::duplicatesNeeded},
                                    {"dropRate", &HoloConversion::dropRate},
                                    {"uraniumConversionCost", &HoloConversion::uraniumConversionCost}};
    return list;
}

const rt::FieldList& StickersCollectionExtraConfigVO::fields() {
    using E = StickersCollectionExtraConfigVO;
    static const rt::FieldList list{{"categories", &E::categories},
                                    {"holoConversions", &E::holoConversions},
                                    {"stickerPacksRarity", &E::stickerPacksRarity}};
    return list;
}

const rt::FieldList& AlbumPageVO::fields() {
    static const rt::FieldList list{{"stickers", &AlbumPageVO::stickers},
                                    {"pageRewardId", &AlbumPageVO::pageRewardId}};
    return list;
}

const rt::FieldList& AlbumConfigVO::fields() {
    static const rt::FieldList list{{"pages", &AlbumConfigVO::pages}};
    return list;
}

const rt::FieldList& AlbumSettings::fields() {
    using A = AlbumSettings;
    static const rt::FieldList list{{"minLevel", &A::minLevel},
                                    {"tutorialStickerId", &A::tutorialStickerId},
                                    {"parseStickersPackNameObject", &A::parseStickersPackNameObject},
                                    {"timeToLoad", &A::timeToLoad},
                                    {"enabledCollections", &A::enabledCollections},
                                    {"milestoneRewardAmount", &A::milestoneRewardAmount}};
    return list;
}

const rt::FieldList& StickerPackStoreItemVO::fields() {
    using P = StickerPackStoreItemVO;
    static const rt::FieldList list{{"sticker_pack_id", &P::sticker_pack_id},
                                    {"quantity_rolled", &P::quantity_rolled},
                                    {"price", &P::price},
                                    {"currency_type", &P::currency_type},
                                    {"currency_asset", &P::currency_asset},
                                    {"box_asset", &P::box_asset},
                                    {"enabled", &P::enabled},
                                    {"sort_order", &P::sort_order},
                                    {"store_position", &P::store_position},
                                    {"purchase_limit", &P::purchase_limit},
                                    {"custom_icon", &P::custom_icon},
                                    {"userstate", &P::userstate},
                                    {"eventsType", &P::eventsType}};
    return list;
}

}  // namespace game

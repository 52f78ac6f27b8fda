// The documents of the sticker album.
#pragma once
#include "data/OrderedMap.h"
#include "features/rewards/RewardDef.h"
#include "services/config/BootstrapConfig.h"

namespace game {

struct StickerRarityTypes {
    using Text = std::string_view;
    static constexpr Text COMMON = "common", UNCOMMON = "uncommon", RARE = "rare", SUPER_RARE = "superRare";
    // Stands for all holos in packs and rewards; a holo's StickerDef has the rarity of its plain twin.
    static constexpr Text HOLO = "holo";
    static constexpr std::array TYPES{COMMON, UNCOMMON, RARE, SUPER_RARE};
};

struct StickersCollectionConfigVO {
    rt::Value stickers;  // id -> {category, componentName, stickerRarity, enabled}

    static Config<StickersCollectionConfigVO> get();
    static const rt::FieldList& fields();
};

struct HoloConversion {
    int duplicatesNeeded = 0;  // also the most copies of a sticker that a player can have
    int dropRate = 0;          // this rarity's weight among the holos of a pack
    int uraniumConversionCost = 0;

    static const rt::FieldList& fields();
};

struct StickersCollectionExtraConfigVO {
    rt::Value categories;
    rt::OrderedMap<HoloConversion> holoConversions;          // by "<rarity>_holo"
    rt::OrderedMap<rt::OrderedMap<int>> stickerPacksRarity;  // pack id -> rarity -> weight

    static std::optional<HoloConversion> conversionOf(std::string_view rarity);
    static Config<StickersCollectionExtraConfigVO> get();
    static const rt::FieldList& fields();
};

struct AlbumPageVO {
    std::vector<std::string> stickers;
    std::string pageRewardId;

    static const rt::FieldList& fields();
};

struct AlbumConfigVO {
    rt::OrderedMap<AlbumPageVO> pages;  // by page number, from "1"

    static Config<AlbumConfigVO> get();
    static const rt::FieldList& fields();
};

struct PageRewardsConfigVO {
    rt::OrderedMap<Rewards> rewards;

    static Config<PageRewardsConfigVO> get();
};
void fromValue(const rt::Value& document, PageRewardsConfigVO&);

struct ChestConfigVO {
    rt::OrderedMap<Rewards> chests;  // by "<rarity>" or "<rarity>_<anything>"
    rt::OrderedMap<int> dropRates;

    std::optional<Rewards> getChestFromRarity(std::string_view rarity) const;  // a random matching chest
    static Config<ChestConfigVO> get();
};
void fromValue(const rt::Value& document, ChestConfigVO&);

// "album" of the features' configuration.
struct AlbumSettings {
    static constexpr int MILESTONE_DEFAULT_VALUE = 8;

    int minLevel = 0;
    std::string tutorialStickerId;
    rt::OrderedMap<std::string> parseStickersPackNameObject;  // display name of a pack -> its id
    double timeToLoad = 0;                                    // seconds in view before a page loads
    rt::OrderedMap<bool> enabledCollections;
    int milestoneRewardAmount = MILESTONE_DEFAULT_VALUE;

    // Both functions accept either a pack's id or its display name.
    static std::string packId(std::string_view name);
    static std::string packDisplayName(std::string_view name);  // also the pack's text key and rig name
    static AlbumSettings get();
    static const rt::FieldList& fields();
};

// An entry of "store" in "LootConfig" that sells a pack.
struct StickerPackStoreItemVO {
    std::string sticker_pack_id;  // the pack's display name
    int quantity_rolled = 0;
    int price = 0;
    std::string currency_type, currency_asset, box_asset;
    bool enabled = false;
    std::string sort_order;
    int store_position = 0, purchase_limit = 0;
    std::string custom_icon;
    std::string userstate = "all";
    std::vector<std::string> eventsType;

    static const rt::FieldList& fields();
};

}  // namespace game

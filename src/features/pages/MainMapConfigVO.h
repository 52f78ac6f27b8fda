#pragma once
#include "services/config/BootstrapConfig.h"

namespace game {

namespace MainMapScreenTypes {
// The hub's pages
constexpr std::string_view DIORAMA_SCREEN = "diorama";
constexpr std::string_view SOCIAL_SCREEN = "social";
constexpr std::string_view COLLECTIONS_SCREEN = "collections";
constexpr std::string_view STORE_SCREEN = "store";
constexpr std::string_view NARRATIVE_SCREEN = "narrative";
constexpr std::string_view ALBUM_SCREEN = "album";  // unused: the hub has no such page

// Not pages: popups that show the top bar, each with its own choice of elements
constexpr std::string_view HEIST_SCREEN = "heist";
constexpr std::string_view HOLO_CONVERT_SCREEN = "holo";
constexpr std::string_view LIVES_SCREEN = "lives";
constexpr std::string_view EVENT_SCREEN = "events";
}  // namespace MainMapScreenTypes

// Pages with the same `elements` must be equal in the other values too, because the bar is only updated when
// its elements change.
struct TopHudVisual {
    std::vector<std::string> elements;  // at most three of "heartHud", "coinHud", "pearlsHud", "uraniumHud"
    bool settingButton = false;
    bool background = false;

    static const rt::FieldList& fields();
};

// The document "MainMapConfig".
struct MainMapConfigVO {
    static Config<MainMapConfigVO> get();

    std::string defaultScreen;
    std::vector<std::string> screens;  // in the order of the tabs; only ids that have a page, each once
    std::map<std::string, TopHudVisual> mainMapTopHUD;

    std::vector<std::string> badgesOrder;
    int maxBadgesPerContainer = 0;
    double hurryUpTimePercent = 0;  // a timer is red for this last share of its time: 0.1 is a tenth
    double hurryUpTimeSaleInMillisecs = 0;

    // For the pages of the dioramas, the store and the friends
    std::vector<std::string> dioramaAnimationOrder;
    rt::Value featuredPanel;  // {type}
    std::vector<std::string> storeItemsPriorities;
    std::string bundleSort, coinSort;  // "lower" or "higher"
    rt::Value bundleStoreMapper;
    rt::Value socialScreenButtons;

    std::optional<int> indexOf(std::string_view screenId) const;

    static const rt::FieldList& fields();
    void afterRead(const rt::Value& document);
};

}  // namespace game

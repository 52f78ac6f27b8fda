#include "features/pages/MainMapConfigVO.h"

#include <algorithm>

namespace game {

const rt::FieldList& TopHudVisual::fields() {
    static const rt::FieldList list{{"elements", &TopHudVisual::elements},
                                    {"settingButton", &TopHudVisual::settingButton},
                                    {"background", &TopHudVisual::background}};
    return list;
}

Config<MainMapConfigVO> MainMapConfigVO::get() {
    return BootstrapConfig::getConfig<MainMapConfigVO>(ConfigsNames::MAIN_MAP_CONFIG);
}

std::optional<int> MainMapConfigVO::indexOf(std::string_view screenId) const {
    const auto found = std::ranges::find(screens, screenId);
    return found == screens.end() ? std::nullopt : std::optional(int(found - screens.begin()));
}

const rt::FieldList& MainMapConfigVO::fields() {
    using VO = MainMapConfigVO;
    static const rt::FieldList list{
        {"defaultScreen", &VO::defaultScreen},
        {"screens", &VO::screens},
        {"mainMapTopHUD", &VO::mainMapTopHUD},
        {"badgesOrder", &VO::badgesOrder},
        {"maxBadgesPerContainer", &VO::maxBadgesPerContainer},
        {"hurryUpTimePercent", &VO::hurryUpTimePercent},
        {"hurryUpTimeSaleInMillisecs", &VO::hurryUpTimeSaleInMillisecs},
        {"dioramaAnimationOrder", &VO::dioramaAnimationOrder},
        {"featuredPanel", &VO::featuredPanel},
        {"storeItemsPriorities", &VO::storeItemsPriorities},
        {"bundleSort", &VO::bundleSort},
        {"coinSort", &VO::coinSort},
        {"bundleStoreMapper", &VO::bundleStoreMapper},
        {"socialScreenButtons", &VO::socialScreenButtons},
    };
    return list;
}

// Pager and tabs count positions in this list, so an id without a page would shift them all.
void MainMapConfigVO::afterRead(const rt::Value&) {
    using namespace MainMapScreenTypes;
    constexpr std::string_view PAGES[] = {DIORAMA_SCREEN, SOCIAL_SCREEN, COLLECTIONS_SCREEN, STORE_SCREEN,
                                          NARRATIVE_SCREEN};
    for (const std::string& id : std::exchange(screens, {}))
        if (std::ranges::count(PAGES, id) && !indexOf(id)) screens.push_back(id);
    if (screens.empty()) screens.emplace_back(DIORAMA_SCREEN);  // the page that leads to the next level
}

}  // namespace game

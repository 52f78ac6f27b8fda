#include "services/config/ThemeManager.h"

#include "data/Log.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "services/assets/AssetSources.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/bus/NotificationType.h"
#include "services/config/FeaturesConfigVO.h"

#include <algorithm>

namespace game {
namespace {

using rt::Value;

constexpr rt::Logger LOG = rt::getLogger("Theme");

constexpr float PUMPKIN_SINKS_BY = 0.2f;  // share of a pumpkin's height that is below `counterHeight`

struct BoosterLook {
    std::string_view season, type, armature, icon;
};

constexpr BoosterLook BOOSTER_LOOKS[] = {
    {ThemeManager::HALLOWEEN, "row_breaker", "halloween_horizontal_booster", "row_breaker_halloween"},
    {ThemeManager::CHRISTMAS, "row_breaker", "horizontal_booster_xmas", "row_breaker_christmas"},
    {ThemeManager::CHRISTMAS, "column_breaker", "vertical_booster_xmas", "column_breaker_christmas"},
    {ThemeManager::CHRISTMAS, "single_block_breaker", "single_booster_xmas",
     "single_block_breaker_christmas"},
    {ThemeManager::NONE, "row_breaker", "horizontal_booster", ""},
    {ThemeManager::NONE, "column_breaker", "vertical_booster", ""},
    {ThemeManager::NONE, "single_block_breaker", "single_booster", ""}};

BoosterLook boosterLook(std::string_view season, std::string_view type) {
    for (const BoosterLook& look : BOOSTER_LOOKS)
        if (look.type == type && (look.season == season || look.season == ThemeManager::NONE)) return look;
    return {};
}

// Looks for the first page of the season's sheet. Its file name may continue with a scale: "-0-s2.png".
bool holdsSheetOf(const std::vector<std::string>& sheets, const std::string& season) {
    const std::string firstPage = "/seasonal_" + season + "-0";
    return std::ranges::any_of(
        sheets, [&](const std::string& source) { return source.find(firstPage) != source.npos; });
}

Value themed(std::string_view theme, std::string_view key) {
    const Value& themes = ThemeConfigVO::get()->themes;
    const Value& entry = themes[theme].has(key) ? themes[theme][key] : themes[ThemeManager::BASE][key];
    if (entry.isAbsent()) LOG.warn("ThemeConfig has no \"%s\"", std::string(key).c_str());
    return entry;
}

}  // namespace

Config<ThemeConfigVO> ThemeConfigVO::get() {
    return BootstrapConfig::getConfig<ThemeConfigVO>(ConfigsNames::THEME_CONFIG);
}

const rt::FieldList& ThemeConfigVO::fields() {
    static const rt::FieldList list{{"themes", &ThemeConfigVO::themes}};
    return list;
}

ThemeManager& Singleton::themeManager() {
    return service<ThemeManager>();
}

void ThemeManager::injectDependencies(ServicesManager&) {
    on(bus(), NotificationType::CHECK_FOR_THEME_ASSETS, [this] { loadThemeAssets(); });
    _season = BootstrapConfig::getFeaturesConfig()->seasonal_skin;
    if (_season.empty()) return;
    _seasonIsPackaged = holdsSheetOf(listSources("spritesheets/"), _season);
    _seasonIsDownloaded = _seasonIsPackaged || holdsSheetOf(listContent("spritesheets/"), _season);
}

std::string ThemeManager::currentSeasonalName(Season when) const {
    return _seasonIsDownloaded || when == Season::Anyway ? _season : "";
}

bool ThemeManager::validateThemeCondition(std::string_view themeKey, Subscriber who) const {
    if (who == Subscriber::ThePlayer && !isSubscriber()) return false;
    return isForSubscribers(themeKey);
}

rt::Texture ThemeManager::getThemedTexture(std::string_view textureName, int index) const {
    const std::string theme = validateThemeCondition(textureName) ? std::string(VIP) : currentSeasonalName();
    return Singleton::assetManager().getTexture(themed(theme, textureName)[index].toString(textureName));
}

rt::Color ThemeManager::getThemedColor(std::string_view colorId) const {
    return getColorOf(isSubscriber() ? VIP : BASE, colorId);
}

rt::Color ThemeManager::getColorOf(std::string_view theme, std::string_view colorId) {
    return rt::Color(themed(theme, colorId).toInt(int(rt::WHITE)));
}

std::string_view ThemeManager::getBoosterArmature(std::string_view type) const {
    return boosterLook(assetsAvailable() ? _season : NONE, type).armature;
}

std::string_view ThemeManager::getBoosterIcon(std::string_view type) const {
    return boosterLook(assetsAvailable() ? _season : NONE, type).icon;
}

void ThemeManager::gameWindowDecorAdd(float counterHeight, rt::Container* counterParent, Scene scene) {
    if (currentSeasonalName() != HALLOWEEN) return;
    rt::Stage& stage = rt::runtime().stage();
    rt::Container& parent = counterParent ? *counterParent : stage;
    const auto placePumpkin = [&](std::string_view part, float side) {
        rt::Image& pumpkin = hang(part, parent);
        const rt::Point onCounter = parent.globalToLocal({side * stage.stageWidth(), counterHeight});
        pumpkin.alignPivot(side, 1);
        pumpkin.setPosition(onCounter.x, onCounter.y + PUMPKIN_SINKS_BY * pumpkin.height());
    };
    if (counterParent || scene == Scene::BossBattle) placePumpkin("pumpkin_left", 0);
    if (counterParent && scene == Scene::Counter) placePumpkin("pumpkin_right", 1);

    rt::Image& spider = hang("spider_right", parent);
    const rt::Point corner = parent.globalToLocal({stage.stageWidth(), 0});
    spider.alignPivot(1, 0);
    spider.setPosition(corner.x, corner.y);
}

rt::Image& ThemeManager::hang(std::string_view part, rt::Container& parent) {
    auto& image =
        parent.add<rt::Image>(Singleton::assetManager().getTexture(_season + "_" + std::string(part)));
    image.setName(part);
    image.setTouchable(false);
    _decorations.emplace_back(image);
    return image;
}

void ThemeManager::gameWindowDecorRemove() {
    for (const auto& decoration : std::exchange(_decorations, {}))
        decoration.with([](rt::Image& image) { image.dispose(); });
}

void ThemeManager::loadThemeAssets() {
    if (!isSubscriber()) return;
    Singleton::assetLoader().enqueuePermanentScenes({"subscriptions"});
    Singleton::assetLoader().loadScenes(AssetLoaderCallersId::SUBSCRIPTION_ASSET_LOADER,
                                        guarded([] { bus().send(NotificationType::THEME_ASSETS_LOADED); }));
}

}  // namespace game

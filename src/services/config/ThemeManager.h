// The game's look changes for seasons and for subscribers. "seasonal_skin" names the season, such as
// Halloween. The game reads this name once, when it starts, and shows the season if its art is on the device
// by then. The subscribers' theme shows while a subscription is active, and has priority over the season.
#pragma once
#include "runtime/display/Image.h"
#include "services/config/BootstrapConfig.h"

namespace game {

struct ThemeConfigVO {
    rt::Value themes;  // theme -> key -> a colour, or a list of texture names

    static Config<ThemeConfigVO> get();
    static const rt::FieldList& fields();
};

class ThemeManager : public IService {
public:
    static constexpr rt::Name NAME = "ThemeManager";
    static constexpr std::string_view HALLOWEEN = "halloween2020", CHRISTMAS = "christmas2020", NONE = "";
    static constexpr std::string_view BASE = "base", VIP = "vip";

    void injectDependencies(ServicesManager&) override;

    enum class Season { IfDownloaded, Anyway };
    std::string currentSeasonalName(Season = Season::IfDownloaded) const;
    bool assetsAvailable() const { return _seasonIsPackaged; }

    // Whether to use the subscribers' look for this key: there must be one, and the player must be a
    // subscriber. With `AFriend`, the caller has already checked that the friend is a subscriber.
    enum class Subscriber { ThePlayer, AFriend };
    bool validateThemeCondition(std::string_view themeKey, Subscriber = Subscriber::ThePlayer) const;

    // If a theme lacks a value, the base theme's value is used.
    rt::Texture getThemedTexture(std::string_view textureName, int index = 0) const;
    rt::Color getThemedColor(std::string_view colorId) const;
    static rt::Color getColorOf(std::string_view theme, std::string_view colorId);  // such as "popups_icons"

    std::string_view getBoosterArmature(std::string_view type) const;  // empty if that booster has none
    std::string_view getBoosterIcon(std::string_view type) const;      // empty if the icon is the usual one

    // Decorates the level's screen at Halloween. The counter is the juice bar's long table, between the
    // customers and the board. `counterHeight` is the y of its middle on the stage. The decorations are added
    // to `counterParent` or, if that is null, to the stage.
    enum class Scene { Counter, BossBattle };
    void gameWindowDecorAdd(float counterHeight, rt::Container* counterParent = nullptr,
                            Scene = Scene::Counter);
    void gameWindowDecorRemove();

private:
    // Defined in features/store/SubscriberQuestions.cpp
    static bool isSubscriber();
    static bool isForSubscribers(std::string_view themeKey);

    void loadThemeAssets();
    rt::Image& hang(std::string_view part, rt::Container& parent);

    std::string _season;
    bool _seasonIsPackaged = false, _seasonIsDownloaded = false;
    std::vector<rt::Weak<rt::Image>> _decorations;
};

}  // namespace game

#include "features/title/TitleBackground.h"

#include "features/title/Actor.h"
#include "features/title/LightString.h"
#include "features/title/NeonSign.h"
#include "features/title/Scenery.h"
#include "runtime/clock/Tween.h"
#include "services/GameConfig.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/config/ThemeManager.h"
#include "services/texts/LocalizationUtil.h"
#include "ui/effects/armatures/SkeletonAnimationManager.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/screens/LayoutUtils.h"
#include "ui/screens/Layouts.h"

namespace game {
namespace {

struct Season {
    std::string_view name;
    const char* scene;
    std::string_view picture;
};
constexpr Season ANY_SEASON{"", "loadingAssetsStartingApp", "splash_original_mobile"};
constexpr Season SEASONS[] = {{ThemeManager::CHRISTMAS, "titleChristmas", "splash_xmas_mobile"},
                              {ThemeManager::HALLOWEEN, "titleHalloween", "splash_halloween_mobile"}};

constexpr float SIGN_BELOW_LOGO = 71;
constexpr float DROP_HEIGHT = 300;
constexpr double DROP_SECONDS = 0.95;
constexpr double FIRST_LANDING_SECONDS = 0.35;
constexpr float LOGO_GROWTH_WHEN_WIDE = 1.2f;
constexpr rt::Point FIREFLIES_BELOW_LOGO{0, 420};

const Season& currentSeason() {
    const std::string name = Singleton::themeManager().currentSeasonalName(ThemeManager::Season::Anyway);
    const Season* season = std::ranges::find(SEASONS, name, &Season::name);
    return season == std::end(SEASONS) ? ANY_SEASON : *season;
}

bool speaksRussian() {
    return Singleton::gameConfig().language == SupportedLanguageAndLocale::RU_RU;
}

}  // namespace

std::string TitleBackground::layoutName() {
    return speaksRussian() ? "QZ_TitleScreenLayout_Russian" : "QZ_TitleScreenLayout";
}

rt::Texture TitleBackground::SeasonalBackground() {
    return Singleton::assetManager().getTexture(currentSeason().picture);
}

void TitleBackground::queueAssets() {
    Singleton::assetLoader().enqueueOnDemandScene({currentSeason().scene});
    Singleton::skeletonAnimationManager().queueSkeletons({"orlo", "vessa", "bibbo", "rasko"});
}

void TitleBackground::initialize() {
    Singleton::skeletonAnimationManager().processLoadedSkeletons();
    _backdrop = &add<rt::Container>();
    add<Scenery>("title_sky", Scenery::Fit::Cover);
    _pier = &add<Scenery>("title_pier", Scenery::Fit::Bottom);
    _lights = &add<rt::Container>();

    _crest = &add<rt::Container>();
    _crest->setTouchable(false);
    const char* logo = speaksRussian() ? "gamelogo_russian_larkmoor" : "gamelogo";
    _logo = &_crest->add<rt::Image>(Singleton::assetManager().getTexture(logo));
    _logo->setName("logo");
    _logo->alignPivot();
    _sign = &_crest->add<NeonSign>(speaksRussian() ? "_russian" : "");
    _sign->setY(SIGN_BELOW_LOGO);
    _sparks = &_crest->add<ParticleField>();
    _sparks->run(ParticleField::POPUP);
    dropLogo();
}

void TitleBackground::layout(rt::Size box) {
    Layout slots = Layouts::portrait(layoutName());
    slots.scaleLayout(int(std::ceil(box.width)) + 2,
                      int(std::ceil(box.height)) + 2);  // slots are whole pixels
    _backdrop->removeChildren();
    LayoutUtils::initAssetWith("bg", slots, *_backdrop, rt::make<rt::Image>(SeasonalBackground()));
    for (const auto& picture : _backdrop->children()) picture->setPosition(rt::Rect::of(box).center());

    const float scale = Scenery::scaleOf(Scenery::Fit::Top);
    _lights->removeChildren();
    _lights->add<LightString>(box.width / scale).setY(-8);
    _lights->setScale(scale);
    _lights->setX(box.width / 2);
    placeLogo(box);
}

// The logo does not scale with the backdrop. Otherwise, it would be wider than the screen of a tall phone.
void TitleBackground::placeLogo(rt::Size box) {
    const Layout slots = Layouts::portrait(layoutName());
    const SubObject* slot = slots.getChildByName("logo");
    if (!slot) return;

    const float growth = box.width > box.height ? LOGO_GROWTH_WHEN_WIDE : 1;
    _crest->setScale(Scenery::scaleOf(Scenery::Fit::Top) * growth * float(slot->width) /
                     _logo->localBounds().width);
    _crest->setPosition(float(slot->x()) * box.width, float(slot->y()) * box.height * growth);
}

void TitleBackground::dropLogo() {
    tween(*_logo, DROP_SECONDS).from(rt::Property::Y, -DROP_HEIGHT).ease(rt::ease::BounceOut).then([this] {
        tween(*_logo, 2.4).y(-5).ease(rt::ease::SineInOut).yoyo().endless();
    });
    _sign->setScale(0);
    tween(*_sign, 0.45).scale(1).ease(rt::ease::BackOut).delay(DROP_SECONDS * 0.7);
    after(FIRST_LANDING_SECONDS, [this] { celebrate(); });
}

void TitleBackground::celebrate() {
    ParticleEffects& effects = Singleton::particleEffects();
    for (const float x : {-170.f, 170.f}) effects.executePresetEffects(*_sparks, {x, 30}, {"title_burst"});
    effects.activatePresetLineEffects(*_sparks, {-260, 0}, {260, 0}, {"title_sparkle"});
    effects.activatePresetEffects(*_sparks, FIREFLIES_BELOW_LOGO, {"title_fireflies"});
    if (auto* host = _pier->find<Actor>("orlo")) host->cheer();
}

}  // namespace game

#include "features/level/sliders/LevelStartSlider.h"

#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "services/worlds/LevelDictionary.h"

namespace game {
namespace {

struct Picture {
    const char* part;
    std::string_view mode;
    std::string_view armature;  // if set, the first goal's armature must begin with this name
    std::string_view text;      // the key of a text that replaces the mode's
};

constexpr Picture PICTURES[] = {
    {"orderfulfillment", "order_fulfillment"},
    {"hotdog", "collect_target", "vessa"},
    {"quillon", "collect_target", "quillon", "FTUE_animated_title_gut"},
    {"capsule", "clear_tiles"},
    {"dig", "dig"},
    {"fire", "kitchen_fire"},
    {"path", "path"},
    {"krzd", "krzd"},
    {"bossTebbin", "boss_battle", "bossTebbin"},
    {"bossOstrich", "boss_battle", "bossOstrich"},
    {"bossVossberg", "boss_battle", "bossVossberg"},
    {"death", "boss_battle", "bossReaper"},
};

std::string bodyKeyOf(const LevelDef& level) {
    const bool countsGoals = level.mode == "order_fulfillment" || level.mode == "boss_battle";
    return "playlevel_body_" + level.mode + (countsGoals && level.goals.size() > 1 ? "_plural" : "");
}

}  // namespace

LevelStartSlider::LevelStartSlider(std::optional<LevelDef> level)
    : BaseUIBuilderSlider(NAME, "objective_slide"), _level(std::move(level)) {}

void LevelStartSlider::bind(rt::Binder& b) {
    static_assert(std::size(PICTURES) == std::tuple_size_v<decltype(_pictures)>);
    BaseUIBuilderSlider::bind(b);
    b.need("body", _body);
    b.need("rays", _rays);
    for (std::size_t i = 0; i < _pictures.size(); ++i) b.need(PICTURES[i].part, _pictures[i]);
}

void LevelStartSlider::init() {
    BaseUIBuilderSlider::init();
    _tweenMotion = [](BaseUIBuilderPopup& slider) { return TweenInFromLeft(slider); };
    const LevelDef* level =
        _level ? &*_level : BootstrapConfig::getLevelDictionary().find(Singleton::user().currentLevelId());
    if (!level) throw rt::LoadError("there is no level to announce");

    const auto picture = std::ranges::find_if(PICTURES, [&](const Picture& candidate) {
        return candidate.mode == level->mode && level->firstArmature().starts_with(candidate.armature);
    });
    const bool hasPicture = picture != std::end(PICTURES);
    const std::string text(hasPicture ? picture->text : "");
    _body->setText(
        Singleton::textManager().getText(text.empty() ? bodyKeyOf(*level) : text, int(level->goals.size())));
    if (hasPicture) return _pictures[picture - PICTURES]->setAlpha(1);
    _rays->setVisible(false);
    _body->setX(_sprite->localBounds().center().x);
}

void LevelStartSlider::onExitCallback() {
    bus().send(NotificationType::START_GAME_SLIDER_END);
    BaseUIBuilderSlider::onExitCallback();
}

}  // namespace game

#include "features/level/popups/classic/FirstTryHeaderElement.h"

#include "services/player/User.h"
#include "services/sound/SoundIds.h"
#include "ui/effects/particles/ParticleEffects.h"

namespace game {

namespace {

constexpr float GROWTH = 1.5f, DROP_HEIGHT = 100;
constexpr rt::Name STAR_SOUNDS[] = {SoundIds::SOUND_STAR_LEVELCOMPLETE_01,
                                    SoundIds::SOUND_STAR_LEVELCOMPLETE_02,
                                    SoundIds::SOUND_STAR_LEVELCOMPLETE_03};
constexpr rt::Color STONE_COLOR = 0x2488dc, BROKEN_COLOR = 0x6fb9f3;
constexpr std::pair<std::string_view, std::array<rt::Color, 3>> SLOT_COLORS[] = {
    {"popup_star_slot", {0xa1d6ee, 0x3b95dc, 0xffffff}},
    {"popup_star_slot_win_hard", {0xff456e, 0x7b061a, 0xffffff}},
    {"popup_star_slot_win", {0x73cdf0, 0x2d63b2, 0xffffff}},
};

}  // namespace

FirstTryHeaderElement::FirstTryHeaderElement(const LevelDef& level, Options options)
    : UIBuilderUIElement(NAME, "first_try_header_element", Scaling::ToParent),
      _attempts(Singleton::user().getLevelValue("statsAttempts", level.numericId)),
      _savedStars(level.scoreThreshold(Singleton::user().getLevelScore(level.numericId))), _options(options) {
}

void FirstTryHeaderElement::bind(rt::Binder& b) {
    b.need("stoneDecor", _stoneDecor);
    b.need("headerBg", _headerBg);
    b.need("headerBgHard", _headerBgHard);
    b.need("burstImage", _burstImage);
    b.need("emptyStarsBackground", _emptyStarsBackground);
    b.need("firstTryTextContainer", _firstTryTextContainer);
    b.need("secondTryTextContainer", _secondTryTextContainer);
    for (std::size_t i = 0; i < 3; ++i) {
        b.need("starFirst" + std::to_string(i), _starFirst[i]);
        b.need("starSecond" + std::to_string(i), _starSecond[i]);
        b.need("brokenTint0" + std::to_string(i + 1), _brokenTints[i]);
    }
}

void FirstTryHeaderElement::build() {
    UIBuilderUIElement::build();
    alignPivot();
    setScale(GROWTH);
    _headerBg->setVisible(_options.normalLevel);
    _headerBgHard->setVisible(!_options.normalLevel);
    if (_options.normalLevel) tintForANormalLevel();
    _firstTryTextContainer->setVisible(_options.firstWinAttempt == 0 && _attempts == 0);
    _secondTryTextContainer->setVisible(_options.firstWinAttempt == 0 && _attempts == 1);

    const bool firstTry = _options.firstWinAttempt == 1, justWon = _options.particleField;
    _burstImage->setVisible(firstTry && _savedStars == 3 && (!justWon || _options.starsJustWon == 3));
    for (std::size_t i = 0; i < 3; ++i) {
        _brokenTints[i]->setVisible(firstTry);
        _starFirst[i]->setVisible(firstTry && int(i) < _savedStars);
        _starSecond[i]->setVisible(!firstTry && int(i) < _savedStars);
    }
    if (firstTry && justWon && _options.starsJustWon >= _savedStars) startStarAnimation();
}

void FirstTryHeaderElement::tintForANormalLevel() {
    _stoneDecor->setTint(STONE_COLOR);
    for (rt::Image* tint : _brokenTints) tint->setTint(BROKEN_COLOR);
    for (const auto& child : _emptyStarsBackground->children()) {
        const auto slot = child.as<rt::Container>();
        for (int i = 0; slot && i < slot->numChildren(); ++i) {
            auto* image = dynamic_cast<rt::Image*>(&slot->childAt(i));
            if (!image) continue;
            if (i == slot->numChildren() - 1) {
                image->setTexture(texture(image->name()), rt::Image::Fit::KeepSize);
                continue;
            }
            for (const auto& [name, colors] : SLOT_COLORS)
                if (name == image->name() && i < 3) image->setTint(colors[std::size_t(i)]);
        }
    }
}

void FirstTryHeaderElement::startStarAnimation() {
    for (std::size_t i = 0; i < 3; ++i) {
        _starFirst[i]->setY(_starFirst[i]->y() - DROP_HEIGHT);
        _starFirst[i]->setAlpha(0);
        _brokenTints[i]->setVisible(false);
    }
    dropStar(0);
}

void FirstTryHeaderElement::dropStar(int index) {
    if (index >= std::min(_options.starsJustWon, 3)) return;
    tween(*_starFirst[std::size_t(index)], 0.5)
        .by(rt::Property::Y, DROP_HEIGHT)
        .alpha(1)
        .ease(rt::ease::QuartIn)
        .then([this, index] {
            ParticleField& field = *_options.particleField;
            _brokenTints[std::size_t(index)]->setVisible(true);
            Singleton::particleEffects().executePresetEffects(
                field, _starFirst[std::size_t(index)]->boundsIn(field).center(),
                {"header_burst1", "header_burst_2", "header_burst1", "header_burst_2"});
            playSound(STAR_SOUNDS[index]);
            dropStar(index + 1);
        });
}

}  // namespace game

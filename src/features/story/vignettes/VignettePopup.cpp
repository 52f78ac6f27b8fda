#include "features/story/vignettes/VignettePopup.h"

#include "features/story/StoryAssets.h"
#include "features/story/Vignettes.h"
#include "features/story/vignettes/VignetteCharacter.h"
#include "runtime/Runtime.h"
#include "runtime/display/Quad.h"
#include "runtime/display/SlicedImages.h"
#include "runtime/display/Stage.h"
#include "runtime/touch/Touch.h"
#include "services/ServicesManager.h"
#include "services/analytics/TrackingManager.h"
#include "services/player/User.h"
#include "services/sound/Sounds.h"
#include "services/worlds/UserUtil.h"

namespace game {
namespace {

using rt::Value;
using rt::ease::Linear;

constexpr float WIDTH = 750, WING_LEFT = -400, WING_RIGHT = 1150;
constexpr double ENTER_SECONDS = 0.2, EXIT_SECONDS = 0.3, BUBBLE_SECONDS = 0.1, BUBBLE_DELAY = 0.3;
constexpr double PULSE_SECONDS = 0.25, PULSE_REST = 5;
constexpr float PULSE_SCALE = 1.3f;
constexpr rt::Color BLACK = 0;

}  // namespace

Value VignettePopup::Side::of(const Value& row, std::string_view field) const {
    return row[std::string(prefix).append(field)];
}

bool VignettePopup::Side::slides(const Value& row, std::string_view way) const {
    const Value animation = of(row, "animation");
    return character && character->vignetteCharacter->visible() &&
           (animation.text() == way || animation.text() == ENTER_EXIT);
}

VignettePopup::VignettePopup(std::string_view key, rt::Action closed, VignetteOptions options)
    : BaseUIBuilderPopup(NAME, "vignette_generic", options.backKey, options.modality),
      _screens(VignetteManager::rowsOf(key)),
      _vignetteId(_screens.empty() ? 0 : _screens.back()["vignetteid"].toInt()),
      _reloadWorldAssets(options.reloadWorldAssets) {
    _kind = Kind::Vignette;
    _tweenMotion = NoTween;
    setExitCallback(std::move(closed));
}

void VignettePopup::bind(rt::Binder& b) {
    BaseUIBuilderPopup::bind(b);
    b.need("background", _background);
    b.need("skip_button", _skipButton);
    b.need("next_button", _nextButton);
    auto& [left, right] = _sides;
    b.need("leftCharacter", left.place);
    b.need("leftText", left.text);
    b.need("bubbleLeft", left.bubble);
    b.need("bubbleTextureLeft", left.bubbleTexture);
    b.need("rightCharacter", right.place);
    b.need("rightText", right.text);
    b.need("bubbleRight", right.bubble);
    b.need("bubbleTextureRight", right.bubbleTexture);
}

void VignettePopup::init() {
    loadMissingPictures();
    BaseUIBuilderPopup::init();
    for (Side& side : _sides)
        if (const std::string layout = firstLayoutOf(side); !layout.empty()) install(side, layout);

    rt::Timeline& pulse = timeline().wait(PULSE_REST);
    pulse.append(*_nextButton, PULSE_SECONDS).scale(PULSE_SCALE).ease(Linear);
    pulse.append(*_nextButton, PULSE_SECONDS).scale(1).ease(Linear);
    pulse.endless();
    _playing.on(rt::runtime().stage(), rt::TOUCH,
                [this](const rt::Touch& touch, rt::Event& event) { onTouch(touch, event); });
}

// Pictures are loaded in advance for a world's vignettes, but not for the vignette of a single level.
void VignettePopup::loadMissingPictures() const {
    std::vector<std::string> images{std::string(DEFAULT_BG)};
    for (const Value& row : _screens) VignetteDataManager::appendImages(row, images);
    std::ranges::for_each(images, StoryAssets::need);
}

rt::Ref<rt::DisplayObject> VignettePopup::OverlayFactoryWithAlpha() {
    auto overlay = rt::make<rt::Quad>(100, 100, BLACK);
    overlay->setName(OVERLAY_NAME);
    return overlay;
}

void VignettePopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    BaseUIBuilderPopup::onDisplayPopUpTweenComplete(std::move(shown));
    Singleton::trackingManager().vignetteShown(_vignetteId);
    finishScreen(0);
}

std::string VignettePopup::firstLayoutOf(const Side& side) const {
    for (const Value& row : _screens)
        if (std::string layout = side.of(row, "layout").toString(); !layout.empty()) return layout;
    return {};
}

void VignettePopup::install(Side& side, const std::string& layoutName) {
    if (side.character) side.character->dispose();
    side.character = &side.place->add<VignetteCharacter>(layoutName);
    side.character->setTouchable(false);
    side.character->readjustPosition();
    if (side.isRight) side.character->reverseFacing();
}

void VignettePopup::onTouch(const rt::Touch& touch, rt::Event& event) {
    if (touch.phase != rt::TouchPhase::Began || std::exchange(_busy, true)) return;
    if (touch.isOn(*this) && _skipButton->globalBounds().contains(touch.global)) {
        Singleton::trackingManager().vignetteSkip(_vignetteId);
        event.stop();
        return closePopUp();
    }
    Singleton::soundManager().onVignetteTriggered();
    changeScreen(_current + 1);
}

void VignettePopup::changeScreen(std::size_t next) {
    double wait = 0;
    const Value& leaving = _screens[_current];
    for (const Side& side : _sides) {
        if (side.bubble->visible()) {
            tween(*side.bubble, BUBBLE_SECONDS).scale(0).ease(Linear);
            wait = std::max(wait, BUBBLE_SECONDS);
        }
        if (side.slides(leaving, EXIT)) {
            tween(*side.place, EXIT_SECONDS).x(side.isRight ? WING_RIGHT : WING_LEFT).ease(Linear);
            wait = EXIT_SECONDS;
        }
    }
    _playing.after(wait, [this, next] { finishScreen(next); });
}

void VignettePopup::finishScreen(std::size_t index) {
    if (index >= _screens.size()) return closePopUp();
    _current = index;
    const Value& row = _screens[index];
    const std::string_view backdrop = row["background"].text();
    _background->setTexture(texture(Singleton::assetManager().hasTexture(backdrop) ? backdrop : DEFAULT_BG));

    double bubbleDelay = 0;
    for (Side& side : _sides) {
        if (side.character) dress(side, row);
        if (!side.slides(row, ENTER)) continue;
        const float offset = side.character->restOffset();
        side.place->setX(side.isRight ? WING_RIGHT : WING_LEFT);
        tween(*side.place, ENTER_SECONDS).x(side.isRight ? WIDTH - offset : offset).ease(Linear);
        bubbleDelay = BUBBLE_DELAY;
    }
    for (Side& side : _sides) showBubble(side, row, bubbleDelay);
    if (const std::string_view sound = row["soundfx"].text(); !sound.empty()) playSound(sound);
    _busy = false;
}

void VignettePopup::dress(Side& side, const Value& row) {
    std::string layout = side.of(row, "layout").toString();
    if (layout.empty()) layout = firstLayoutOf(side);
    if (layout != side.character->layoutName()) install(side, layout);

    VignetteCharacter& character = *side.character;
    const Value body = side.of(row, "body"), head = side.of(row, "head");
    body.isText() ? character.changeBody(body.text()) : character.body->setVisible(false);
    head.isText() ? character.changeHead(head.text()) : character.head->setVisible(false);
}

void VignettePopup::showBubble(Side& side, const Value& row, double delay) {
    const std::string key = side.of(row, "dialogue").toString();
    rt::stopTweens(*side.bubble);
    side.bubble->setVisible(!key.empty());
    side.text->setVisible(!key.empty());
    if (key.empty()) return;

    side.text->setColor(BLACK);
    side.text->setText(localized(key));
    const rt::Margins corners = side.bubbleTexture->margins();
    side.bubbleTexture->setHeight(side.text->textBounds().height +
                                  (corners.top + corners.bottom) * side.bubbleTexture->scaleY());
    side.bubble->setScale(0);
    tween(*side.bubble, BUBBLE_SECONDS).scale(1).delay(delay).ease(Linear);
    if (side.character) side.character->speak();
}

void VignettePopup::closePopUp(rt::Action closed, TweenMotion motion) {
    if (isClosing()) return;
    _playing.end();
    bus().send(NotificationType::MAP_ACTIVATED);
    if (_reloadWorldAssets) {
        const int world = UserUtil::getEpisodeNum(Singleton::user().unlockedLevelId());
        Singleton::service<VignetteDataManager>().enqueueAssets(world);
        Singleton::assetLoader().loadScenes(AssetLoaderCallersId::VIGNETTE_POPUP_AFTER_LOAD_SCENES, nullptr,
                                            LoadDelay::None);
    }
    BaseUIBuilderPopup::closePopUp(std::move(closed), std::move(motion));
}

}  // namespace game

#include "features/tutorial/layers/UIOverlay.h"

#include "features/tutorial/layers/NarrationElements.h"
#include "features/tutorial/layers/StageTargets.h"
#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Shape.h"
#include "runtime/display/SlicedImages.h"
#include "runtime/display/Stage.h"
#include "runtime/paint/RenderTexture.h"
#include "runtime/touch/Touch.h"
#include "services/assets/AssetManager.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/TutorialNotifications.h"
#include "services/device/PlatformUtil.h"
#include "services/texts/TextManager.h"
#include "ui/FLTextField.h"

namespace game {
namespace {

constexpr float PATCH_GROWTH = 0.4f;  // adjacent dark patches overlap, so that no light shows between them
constexpr float CORNER_SHARE = 0.28f, TOUCHING = 3;
constexpr double PULSE_AFTER_SECONDS = 5;
constexpr rt::Size CLOSE_BUTTON_SIZE{150, 80};

rt::TextField& addLabel(rt::Container& parent, float width, std::string_view key) {
    const rt::TextFormat format{.font = "contemp_white_86", .size = 46, .outlines = {{0x2a1050, 4}}};
    auto& label = parent.add<FLTextField>(width, 50, Singleton::textManager().getText(key), format);
    label.setHeight(46);
    label.setAutoScale(true);
    label.setPivot({});
    return label;
}

}  // namespace

UIOverlay::UIOverlay(const rt::Rect& area, rt::Color color, float alpha, hole::Holes holes, Dark dark)
    : _area(hole::Rectangle(area)), _color(color), _darkness(alpha), _holes(std::move(holes)), _dark(dark) {}

void UIOverlay::build() {
    Container::build();
    setName("tutorial_overlay");
    rt::RenderTexture sheet(_area.size());
    if (_dark == Dark::AroundHoles) {
        const auto base = rt::make<rt::Quad>(_area.width, _area.height, _color);
        base->setAlpha(_darkness);
        sheet.draw(*base);
    }
    for (const hole::Hole& hole : _holes) {
        const rt::Ref<rt::DisplayObject> patch = patchOf(hole);
        if (!patch) continue;
        patch->setTint(_color);
        patch->setBlendMode(_dark == Dark::AroundHoles ? rt::BlendMode::Erase : rt::BlendMode::Normal);
        patch->setAlpha(_dark == Dark::AroundHoles ? 1 : _darkness);
        sheet.draw(*patch, rt::Matrix::translation(_area.origin() * -1));
    }
    add<rt::Image>(sheet.texture()).setPosition(_area.origin());
}

rt::Ref<rt::DisplayObject> UIOverlay::patchOf(const hole::Hole& hole) const {
    if (const auto* rectangle = std::get_if<hole::Rectangle>(&hole)) {
        if (!rectangle->drawable) return nullptr;
        if (_dark == Dark::AroundHoles && standsAlone(hole)) {
            const auto window = rt::make<rt::Shape>();
            window->addRect(*rectangle, {}, std::min(rectangle->width, rectangle->height) * CORNER_SHARE);
            return window;
        }
        const rt::Rect area = rectangle->inflated(_dark == Dark::OnlyHoles ? PATCH_GROWTH : 0);
        const auto quad = rt::make<rt::Quad>(area.width, area.height);
        quad->setPosition(area.origin());
        return quad;
    }
    if (const auto* circle = std::get_if<hole::Circle>(&hole)) {
        const auto disc = rt::make<rt::Shape>();
        disc->addCircle(hole::boundsOf(hole).center(), float(circle->r), {});
        return disc;
    }
    return std::get<rt::Ref<rt::Image>>(hole);
}

// Only a lone hole gets round corners: not the adjacent cells of a board, nor a strip as wide as the screen.
bool UIOverlay::standsAlone(const hole::Hole& hole) const {
    const rt::Rect area = hole::boundsOf(hole).inflated(TOUCHING);
    if (area.width >= _area.width) return false;
    return std::ranges::none_of(_holes, [&](const auto& other) {
        return &other != &hole && !area.intersected(hole::boundsOf(other)).empty();
    });
}

bool UIOverlay::insideHole(rt::Point point) const {
    return std::ranges::any_of(_holes, [point](const auto& hole) { return hole::letsThrough(hole, point); });
}

rt::DisplayObject* UIOverlay::hitTest(rt::Point local) {
    return Container::hitTest(local) && !insideHole(local) ? this : nullptr;
}

void UIOverlay::addSkipButton(float yOffset) {
    auto& button = rt::runtime().stage().add<UIButton>(rt::Value::object({{"text", "continue"}}));
    button.setPosition((_area.width - button.width()) / 2 + 3, _area.height - button.height() - 20 + yOffset);
    button.movePivot(button.localBounds().center());
    tween(button, 1).scale(1.2f * button.scale()).delay(PULSE_AFTER_SECONDS).endless().yoyo();
    _continueButton = button;
}

void UIOverlay::addCloseButton() {
    if (_closeButton) return;
    rt::Stage& stage = rt::runtime().stage();
    auto& button = stage.add<ContainerButton>();
    button.setName(CLOSE_BUTTON);
    // Opaque, because the gear in that corner would show through the letters.
    auto& face = button.add<rt::NineSlice>(Singleton::assetManager().getTexture("button_secondary"));
    face.setBox(CLOSE_BUTTON_SIZE);
    rt::TextField& label = addLabel(button, CLOSE_BUTTON_SIZE.width - 10, "vignette_skip");
    label.setScale(0.8f);
    label.setPosition(15, 19);
    button.setScale(StageTargets::designScale());
    button.setPosition(stage.stageWidth() - button.width(), PlatformUtil::notchHeight());
    tap(&button, [] { bus().send(NotificationType::TUTORIAL_SKIP); });
    _closeButton = button;
}

void UIOverlay::addTapAnywhere(float yOffset) {
    addLabel(*this, _area.width, "vignette_tapanywhere").setY(_area.height * 0.975f - 50 + yOffset);
    _firstTouch = on(*this, rt::TOUCH, [this](const rt::Touch& touch) {
        if (touch.phase != rt::TouchPhase::Began) return;
        _firstTouch.cancel();
        bus().send(NotificationType::TAP);
    });
}

void UIOverlay::takeDown() {
    for (const auto& button : {_continueButton, _closeButton})
        button.with([](auto& shown) { shown.dispose(); });
    dispose();
}

// ---- highlights ----

void UIOverlayHighlight::addHighlights(std::span<const std::string> names, Afterwards afterwards) {
    for (const std::string& name : names) hightLightObject(StageTargets::named(name), afterwards);
}

void UIOverlayHighlight::hightLightObject(rt::DisplayObject* object, Afterwards afterwards) {
    if (!object || !object->parent()) return;
    rt::Container& home = *object->parent();
    Lift lift{rt::Ref(object), rt::make<rt::Container>(), nullptr, object->touchable()};
    if (afterwards == Afterwards::PutBack) {
        auto& placeholder =
            home.addChildAt(rt::make<rt::Quad>(object->width(), object->height()), home.indexOf(*object));
        placeholder.setPosition(object->bounds().origin());
        placeholder.setAlpha(0);
        placeholder.setTouchable(false);
        lift.placeholder = placeholder;
    }
    object->setName(object->name() + "_");
    object->setTouchable(true);
    lift.holder->setMatrix(home.globalMatrix());
    lift.holder->addChild(*object);
    rt::runtime().stage().addChild(lift.holder);
    // Some popups listen for clicks that bubble up from their buttons, so the old parents get the click too.
    on(*lift.holder, rt::TRIGGERED, [placeholder = lift.placeholder](rt::Event& click) {
        for (auto each = placeholder.lock(); each && each->parent(); each = rt::Ref(each->parent()))
            each->dispatch(click);
    });
    _lifts.push_back(std::move(lift));
}

void UIOverlayHighlight::prepareToWiggle(std::vector<rt::Ref<rt::DisplayObject>> toWiggle) {
    _toWiggle = std::move(toWiggle);
    wiggle(0.5, 0.1832596f, 1);
}

void UIOverlayHighlight::wiggle(double duration, float rotation, int repeatLoop) {
    constexpr rt::Ease EVEN = rt::ease::Linear;
    const double shake = duration / (repeatLoop + 1);
    for (const rt::Ref<rt::DisplayObject>& object : _toWiggle) {
        const rt::Rect size = object->localBounds();
        object->movePivot({0.5f * size.width, 0.6f * size.height});
        rt::Timeline& motion = timeline();
        for (int i = 0; i <= repeatLoop; ++i) {
            motion.append(*object, shake / 4).rotation(rotation).ease(EVEN);
            motion.append(*object, shake / 2).rotation(-rotation).ease(EVEN);
            motion.append(*object, shake / 4).rotation(0).ease(EVEN);
        }
        motion.at(0, *object, duration / 2).scale(1.25f).ease(EVEN);
        motion.at(duration / 2, *object, duration / 2).scale(1).ease(EVEN);
        motion.then([wiggled = rt::Weak<rt::DisplayObject>(object)] {
            wiggled.with([](rt::DisplayObject& still) { still.movePivot({}); });
        });
    }
}

// An object whose old parent is gone, such as a button that closed its own popup, is removed with its holder.
void UIOverlayHighlight::takeDown() {
    for (const Lift& lift : std::exchange(_lifts, {})) {
        const rt::Ref<rt::DisplayObject> placeholder = lift.placeholder.lock();
        if (placeholder && placeholder->parent() && lift.object->parent() == lift.holder.get())
            placeholder->parent()->addChildAt(lift.object, placeholder->parent()->indexOf(*placeholder));
        if (placeholder) placeholder->removeFromParent();
        const std::string name = lift.object->name();
        if (name.ends_with('_')) lift.object->setName(name.substr(0, name.size() - 1));
        lift.object->setTouchable(lift.wasTouchable);
        lift.holder->dispose();
    }
    _toWiggle.clear();
    UIOverlay::takeDown();
}

}  // namespace game

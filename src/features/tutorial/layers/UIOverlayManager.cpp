#include "features/tutorial/layers/UIOverlayManager.h"

#include "board/session/GameController.h"
#include "data/Log.h"
#include "features/level/screen/GameMainScreen.h"
#include "features/level/screen/LevelScenery.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/layers/StageTargets.h"
#include "features/tutorial/layers/TutorialGlow.h"
#include "features/tutorial/layers/UINarrationManager.h"
#include "features/tutorial/layers/UIOverlay.h"
#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Stage.h"
#include "runtime/navigation/PopupLayer.h"
#include "services/assets/AssetManager.h"
#include "services/bus/GameCommandDispatcher.h"
#include "services/bus/SocialNotifications.h"
#include "services/bus/TutorialNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/FeaturesConfigVO.h"
#include "ui/boardview/AbstractGameView.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/EffectTools.h"
#include "ui/popups/FLPopUpManager.h"

namespace game {
namespace {

using namespace NotificationType;
using rt::Point, rt::Value;
using Type = OverlayType;

constexpr rt::Logger LOG = rt::getLogger("Tutorial");
constexpr rt::Color BLACK = 0x000000;
constexpr float HAND_SCALE = 0.6f;
constexpr double SETTLING_SECONDS = 0.1;  // by then, the screens have adapted to the window
constexpr double WATCH_SECONDS = 0.25;
constexpr std::string_view FIRST_AVATAR = "avatar_1", SECOND_AVATAR = "avatar_2";

rt::Stage& stage() {
    return rt::runtime().stage();
}

rt::DisplayObject* topPopup() {
    const auto popups = FLPopUpManager::getAllPopUps();
    return popups.empty() ? nullptr : popups.back().get();
}

OverlayType typeNamed(std::string_view name) {
    const auto found = std::ranges::find(OVERLAY_TYPES, name, &OverlayType::name);
    return found == std::end(OVERLAY_TYPES) ? OverlayType() : *found;
}

rt::Rect areaNamed(std::string_view name) {
    const rt::DisplayObject* object = StageTargets::named(name);
    return object ? StageTargets::boxAtOriginOf(*object) : rt::Rect::of(stage().size());
}

void setHintEnabled(bool enabled) {
    Singleton::gameController().hints().setHintEnabled(enabled);
}

// Adds a layer in stage coordinates to a container deep inside a screen.
void insertInStageSpace(rt::Container& parent, rt::DisplayObject& layer) {
    layer.setMatrix(parent.globalMatrix().inverted());
    parent.addChildAt(layer, 0);
}

void disposeOf(const rt::Weak<rt::DisplayObject>& object) {
    object.with([](rt::DisplayObject& shown) { shown.dispose(); });
}

}  // namespace

UIOverlayManager& UIOverlayManager::instance() {
    return Singleton::service<UIOverlayManager>();
}

void UIOverlayManager::build() {
    Object::build();
    Singleton::narrationManager();  // it must handle changes of the screen before this class
    GameCommandDispatcher& commands = Singleton::gameCommandDispatcher();
    using Event = GameCommandEvent;
    on(commands, Event{SHOW_OVERLAY.name}, [this](const GameCommand& given) { showOverlay(given.param); });
    on(commands, Event{HIDE_OVERLAY.name}, [this] { hideOverlay(); });
    on(commands, Event{ADD_HOLE.name}, [this](const GameCommand& given) { addHole(given.param); });
    on(commands, Event{ANIMATE_ARROW.name}, [this](const GameCommand& given) { animateArrow(given.param); });
    on(commands, Event{TUTORIAL_ALLOW_SETTINGS.name}, [this] { _allowSettings = true; });
    on(commands, Event{TUTORIAL_DISALLOW_SETTINGS.name}, [this] { _allowSettings = false; });

    on(bus(), SCREEN_INVALIDATED, [this] {
        if (_dimLayer) invalidate();
    });
    on(bus(), TUTORIAL_COMPLETE, [] { setHintEnabled(true); });  // in case no "hideOverlay" has done so
    once(bus(), AVATAR_FTUE_AVATAR_CREATED, [this] { pointAtAvatar(FIRST_AVATAR, "avatars_ftue_2"); });
    once(bus(), AVATAR_FTUE_AVATAR_SELECTED, [this] { pointAtAvatar(SECOND_AVATAR, "avatars_ftue_3"); });

    const auto followSoon = [this] {
        _settling.end();
        _settling.after(SETTLING_SECONDS, [this] { followTheStage(); });
    };
    on(stage(), rt::RESIZE, followSoon);
    on(stage(), rt::TEXTURES_RESTORED, followSoon);
}

const UIOverlay* UIOverlayManager::dimLayer() const {
    return _dimLayer.get();
}

bool UIOverlayManager::canSwipeObjects(Cell from, Cell to) const {
    if ((type() != Type::BOARD && type() != Type::COMBINED) || flag("without_overlay")) return true;
    return _holes.isOpen(from) && _holes.isOpen(to);
}

// ---- commands ----

void UIOverlayManager::showOverlay(const Value& param) {
    _param = param;
    _popupBelow = topPopup();
    _lostSeconds = 0;
    _holes.options = {.type = param["type"].toString(),
                      .shift = {param["xShift"].toFloat(), param["yShift"].toFloat()},
                      .highlight = flag("highlight_items"),
                      .useGlow = flag("use_glow")};
    if (flag("skip_button_yOffset")) _continueOffset = param["skip_button_yOffset"].toFloat();
    if (flag("tap_anywhere_yOffset")) _tapTextOffset = param["tap_anywhere_yOffset"].toFloat();

    const std::string readAs = param["force_type"].toString(type());
    const Value &objects = param["objects"], &shut = param["not_clickable"], &hand = param["ftuehand"];
    if (readAs == Type::BOARD) _holes.populateBoardObjects(objects, shut, hand);
    if (readAs == Type::BOOSTERS) _holes.populateBoosters(objects, shut, hand);
    if (readAs == Type::COMBINED) _holes.populateCombinedObjects(objects, shut, hand);
    if (readAs == Type::CUSTOMER) _holes.populateCustomer(objects);
    if (readAs == Type::MAP || readAs == Type::POPUP_REVAMP) _holes.populateButtons(param);
    setHintEnabled(false);  // otherwise, the board would suggest moves during the lesson
    invalidate();
}

void UIOverlayManager::hideOverlay() {
    if (_dimLayer) setHintEnabled(true);
    reset();
}

void UIOverlayManager::addHole(const Value& param) {
    const std::string_view kind = param["type"].text();
    const Value &objects = param["objects"], &shut = param["not_clickable"];
    if (kind == Type::RECTANGLE) _holes.populateManualHole(param);
    if (kind == Type::BOARD) _holes.populateBoardObjects(objects, shut, param["ftuehand"]);
    if (kind == Type::BOOSTERS) _holes.populateBoosters(objects, shut, {});
    if (kind == Type::CUSTOMER) _holes.populateCustomer(objects);
    if (kind == Type::PORTAL) _holes.populatePortals();
    if (kind == Type::SETTINGS) _holes.populateSettingsHole();
}

void UIOverlayManager::animateArrow(const Value& param) {
    const rt::DisplayObject* target = StageTargets::named(param["position"].text());
    if (!target) return;
    _arrowParam = param;
    disposeOf(_arrow);

    rt::FrameClip& clip = stage().addChild(clipOf("ftue_hand_", 3));
    const float scale = param["scale"].toBool() ? param["scale"].toFloat() : -1;
    clip.setName("tutorial_tapping_hand");
    clip.setTouchable(false);
    clip.setScale(scale, param["scaleY"].toBool() ? param["scaleY"].toFloat() : std::abs(scale));
    clip.setPivotY(clip.height() / 2);
    const float fit = StageTargets::designScale();
    clip.setScale(clip.scaleX() * fit, clip.scaleY() * fit);
    const rt::Rect bounds = target->globalBounds();
    clip.setPosition(StageTargets::anchorOf(*target) + Point{bounds.width / 2, bounds.height} +
                     Point{param["offsetX"].toFloat(), param["offsetY"].toFloat()} * fit);
    clip.setLoop(true);
    clip.play();
    _arrow = clip;
}

void UIOverlayManager::pointAtAvatar(std::string_view name, std::string_view text) {
    hideOverlay();
    showOverlay(
        Value::object({{"type", Type::MAP}, {"objects", Value::array({name})}, {"no_skip_button", 1}}));
    animateArrow(Value::object({{"position", name}}));
    const Value place = Value::object({{"position", "topCenter"}, {"offsetY", 150}});
    GameCommandDispatcher& commands = Singleton::gameCommandDispatcher();
    commands.executeCommand({"addBalloon", Value(place).set("asset", "ftue_bibbo").set("text", text)});
    commands.executeCommand({"showNarration", place});
}

// ---- building ----

void UIOverlayManager::invalidate() {
    takeDown();
    const OverlayType kind = typeNamed(type());
    const bool dims = !flag("without_overlay");
    const rt::Rect area = areaNamed(_param["area"].text());

    // Looks everything up before anything is lifted, because a search does not find lifted objects.
    for (const std::string& name : _holes.missingTargets())
        LOG.warn("There is no \"%s\" on the screen to point at", name.c_str());
    const hole::Holes holes = _holes.generateHoles();
    const float alpha = dims && !awaitsItsTarget(kind, holes) ? kind.alpha : 0;
    const rt::Ref<rt::DisplayObject> hand = makeHand();
    if (flag("use_glow")) addGlow(_holes.generateHoles(OverlayHoles::Boosters::Ignored));

    if (flag("highlight_items")) {
        auto& layer = stage().add<UIOverlayHighlight>(area, BLACK, alpha, holes);
        _dimLayer = rt::Ref(&layer);
        liftHighlights(layer);
    } else if (dims) {
        _dimLayer = rt::Ref(&stage().add<UIOverlay>(area, BLACK, alpha, holes));
    }
    if (const GameMainScreen* level = GameMainScreen::instance();
        flag("use_negative") && level && level->scenery()) {
        const auto inverted = rt::make<UIOverlay>(area, BLACK, alpha, holes, UIOverlay::Dark::OnlyHoles);
        insertInStageSpace(level->scenery()->layer(LevelScenery::LAYER_CUSTOMERS_FRONT), *inverted);
        _besideIt.emplace_back(inverted);
    }
    if (hand) _besideIt.emplace_back(stage().addChild(hand));
    Singleton::narrationManager().bringToFront();
    if (_dimLayer) addButtons(kind, alpha > 0 || leadsOn(holes));
    _arrow.with([](rt::DisplayObject& arrow) { stage().addChild(arrow); });
}

// A piece stays in its place, invisible, and a copy that takes no touches is shown instead.
void UIOverlayManager::liftHighlights(UIOverlayHighlight& layer) {
    const AbstractGameView* view = StageTargets::boardView();
    std::vector<std::string> names;
    std::vector<GameSprite*> pieces;
    for (const Value& entry : _param["objects"].elements()) {
        const std::optional<Cell> cell = Cell::parse(entry.text());
        if (GameSprite* piece = cell && view ? view->spriteAt(*cell) : nullptr)
            pieces.insert(pieces.begin(), piece);
        else
            names.push_back(entry.toString());
    }
    layer.addHighlights(names);

    std::vector<rt::Ref<rt::DisplayObject>> copies;
    for (GameSprite* piece : pieces) {
        rt::Container& copy = piece->addChild(piece->cloneSprite());
        copy.setPosition(CELL_CENTRE);
        for (const auto& part : copy.children()) part->setTouchable(false);
        piece->spriteContainer().setAlpha(0);
        _hiddenPieces.emplace_back(piece->spriteContainer());
        layer.hightLightObject(&copy, UIOverlayHighlight::Afterwards::Discard);
        copies.emplace_back(&copy);
    }
    layer.prepareToWiggle(std::move(copies));
}

void UIOverlayManager::addGlow(hole::Holes holes) {
    const AbstractGameView* view = StageTargets::boardView();
    if (!view) return;
    const auto glows = rt::make<UIGlowOverlay>(std::move(holes));
    insertInStageSpace(view->layer(GameObjectType::TUTORIAL_HIGHLIGHT_LAYER_ID), *glows);
    _besideIt.emplace_back(glows);
    _built.after(0.8, [cells = _holes.glowCells()] {
        for (const Value& position : cells.elements())
            if (const auto cell = Cell::parse(position.text()))
                bus().send(WIGGLE, Value::object({{"posX", cell->x}, {"posY", cell->y}}));
    });
}

// The hand points down from above, so that it does not cover anything below its target.
rt::Ref<rt::DisplayObject> UIOverlayManager::makeHand() {
    const AbstractGameView* view = StageTargets::boardView();
    const std::vector<Cell> cells = view ? _holes.handCells() : std::vector<Cell>();
    const std::vector<std::string>& slots = _holes.boosterHands();
    const rt::DisplayObject* slot = slots.empty() ? nullptr : StageTargets::named(slots.front());
    if (cells.empty() && !slot) return nullptr;

    const auto hand = rt::make<rt::Image>(Singleton::assetManager().getTexture("ftue_hand"));
    hand->setName("tutorial_hand");
    hand->setTouchable(false);
    const float scale = HAND_SCALE * StageTargets::designScale();
    hand->setScale(scale, -scale);
    const auto centreOf = [view](Cell cell) {
        return StageTargets::cellToStage(*view, cell).apply(CELL_CENTRE);
    };
    hand->setPosition(cells.empty() ? slot->globalBounds().origin() +
                                          Point{0.42f * hand->width() + 10, 0.3f * hand->height() - 5}
                                    : centreOf(cells.front()));
    rt::Tween& motion = _built.tween(*hand, 1).ease(rt::ease::Linear).endless();
    if (cells.size() > 1)
        motion.position(centreOf(cells[1])).repeatDelay(0.5);
    else
        motion.position(hand->position() + Point{10, -10}).yoyo();
    return hand;
}

void UIOverlayManager::addButtons(const OverlayType& kind, bool showsSomething) {
    const bool hasButtons = !flag("no_skip_button") && !flag("without_overlay");
    const bool continues = hasButtons && kind.button == Type::CONTINUE;
    if (continues) _dimLayer->addSkipButton(_continueOffset * StageTargets::designScale());
    if (hasButtons && showsSomething && !flag("force_no_skip_button") &&
        BootstrapConfig::getFeaturesConfig()->enableTutorialSkipButton)
        _dimLayer->addCloseButton();
    if (_param.has("tap_anywhere")) _dimLayer->addTapAnywhere(_tapTextOffset * StageTargets::designScale());
    const bool waitsForTheTarget = !continues && !_param.has("tap_anywhere");
    if (waitsForTheTarget) _built.after(PATIENCE_SECONDS, [this] { _dimLayer->addCloseButton(); });
    _built.every(WATCH_SECONDS, [this, waitsForTheTarget] {
        if (isUnderPopups())
            comeBackOverThePopupBelow();
        else if (waitsForTheTarget)
            watchTheTarget();
    });
}

// ---- popups over the dim layer ----

bool UIOverlayManager::isUnderPopups() const {
    return topPopup() && stage().indexOf(rt::PopupLayer::current()) > stage().indexOf(*_dimLayer);
}

// A popup such as "No connection" brings all popups above the dim layer. After it has closed, the popup at
// which the tutorial points goes back below the layer.
void UIOverlayManager::comeBackOverThePopupBelow() {
    _lostSeconds = 0;  // the player is not stuck: there is a popup to close
    if (topPopup() == _popupBelow.get())
        stage().setChildIndex(rt::PopupLayer::current(), stage().indexOf(*_dimLayer));
}

// ---- nothing to show ----

// True if the player can continue: a hole is on the screen, and takes touches if the step asks for one.
bool UIOverlayManager::leadsOn(const hole::Holes& holes) const {
    const bool asksForATouch = _param["objects"].size() > _param["not_clickable"].size();
    const rt::Rect screen = rt::Rect::of(stage().size());
    return std::ranges::any_of(holes, [&](const hole::Hole& hole) {
        return (hole::isClickable(hole) || !asksForATouch) &&
               !hole::boundsOf(hole).intersected(screen).empty();
    });
}

bool UIOverlayManager::awaitsItsTarget(const OverlayType& kind, const hole::Holes& holes) const {
    const bool hasAButton = kind.button == Type::CONTINUE && !flag("no_skip_button");
    return !_param["objects"].empty() && !hasAButton && !_param.has("tap_anywhere") && !leadsOn(holes);
}

// True if an uncovered object has moved, such as a row of a list that was still scrolling.
bool UIOverlayManager::hasMovedOn(const hole::Holes& now) const {
    return _holes.areNamed() &&
           !std::ranges::equal(now, _dimLayer->holes(), [](const hole::Hole& hole, const hole::Hole& shown) {
               return hole::boundsOf(shown).contains(hole::boundsOf(hole).center());
           });
}

// The target may appear late, or disappear with its screen.
void UIOverlayManager::watchTheTarget() {
    const bool ledOn = leadsOn(_dimLayer->holes());
    const bool isLifted = ledOn && flag("highlight_items");
    const hole::Holes now = isLifted ? _dimLayer->holes() : _holes.generateHoles();
    if (leadsOn(now) != ledOn) return invalidate();
    if (hasMovedOn(now)) return followTheStage();
    _lostSeconds = ledOn ? 0 : _lostSeconds + WATCH_SECONDS;
    if (_lostSeconds >= HOPE_SECONDS) Singleton::tutorialManager().abandon();
}

// A popup that was opened over the tutorial stays above it.
void UIOverlayManager::followTheStage() {
    rt::PopupLayer& popups = rt::PopupLayer::current();
    const rt::DisplayObject* shown = _dimLayer ? _dimLayer.get() : StageTargets::named("tutorial_container");
    const bool isCovered = shown && stage().indexOf(popups) > stage().indexOf(*shown);
    takeDown();
    Singleton::narrationManager().invalidate();
    const auto placeArrow = [this] {
        if (_arrow) animateArrow(Value(_arrowParam));
    };
    placeArrow();
    if (!type().empty()) invalidate();
    // Again, because invalidate() adds "_" to the names of lifted objects, and some steps use the new name.
    placeArrow();
    if (isCovered) stage().addChild(popups);
}

// ---- taking down ----

void UIOverlayManager::takeDown() {
    _built.end();
    if (_dimLayer) std::exchange(_dimLayer, nullptr)->takeDown();
    for (const auto& layer : std::exchange(_besideIt, {})) disposeOf(layer);
    for (const auto& piece : std::exchange(_hiddenPieces, {}))
        piece.with([](rt::DisplayObject& hidden) { hidden.setAlpha(1); });
}

void UIOverlayManager::reset() {
    takeDown();
    disposeOf(std::exchange(_arrow, nullptr));
    _holes.clear();
    _continueOffset = _tapTextOffset = 0;
}

}  // namespace game

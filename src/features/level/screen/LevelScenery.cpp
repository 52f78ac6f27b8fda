#include "features/level/screen/LevelScenery.h"

#include "runtime/clock/Tween.h"
#include "runtime/display/Quad.h"
#include "runtime/display/SlicedImages.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "ui/ContainerButton.h"
#include "ui/FLTextField.h"
#include "ui/screens/Layouts.h"

namespace game {
namespace {

constexpr float COUNTER_OVERLAP = 8;  // the counter hides the window's lower edge
constexpr float FAR = 8000;           // beyond the edge of any screen
constexpr rt::Rect PLACE_OF_THE_LINE{80, 430, 480, 42};
constexpr rt::Rect PLACE_ABOVE_A_METER{80, 336, 480, 42};  // in boss battles, a meter is at the usual place
constexpr rt::Color INK = 0x160838;

rt::Texture texture(std::string_view name) {
    return Singleton::assetManager().getTexture(name);
}

rt::Image& addImage(rt::Container& parent, std::string_view name, const rt::Rect& place) {
    auto& image = parent.add<rt::Image>(texture(name));
    image.setPosition(place.origin());
    image.setBox(place.size());
    return image;
}

}  // namespace

LevelScenery::LevelScenery(std::string mode, LevelPlace place)
    : _mode(std::move(mode)), _place(std::move(place)), _layout(Layouts::portrait(LAYOUT_NAME)) {}

void LevelScenery::build() {
    Container::build();
    for (int i = LAYER_WINDOW_BG; i <= LAYER_GAMEBOARD_EFFECTS; ++i) add<rt::Container>();
    for (const Layer deaf : {LAYER_WINDOW_BG, LAYER_GRID_BG, LAYER_GAMEBOARD_EFFECTS})
        layer(deaf).setTouchable(false);

    addWindow();
    addStrips();
    _boardContainer = &layer(LAYER_GAMEBOARD).add<rt::Container>();
    _scoreBanner = &addBanner(placeOf("score_slideout_text"), "score_slideout_text", 40);
    _line = &addBanner(_mode == "boss_battle" ? PLACE_ABOVE_A_METER : PLACE_OF_THE_LINE, "level_line", 25);

    const rt::Rect gear = placeOf("qz_settings");
    auto& settings = layer(LAYER_TOP_UI).add<ContainerButton>();
    settings.setName("qz_settings");
    addImage(settings, "gameboard_setting", rt::Rect::of(gear.size())).alignPivot();
    settings.setPosition(gear.center());
    _settingsButton = &settings;

    _shadow = &layer(LAYER_GAMEBOARD_EFFECTS).add<rt::Container>();
    _shadow->add<rt::Quad>(2 * FAR, 10).setVerticalGradient({0, 0}, {0, 1});
    _shadow->add<rt::Quad>(2 * FAR, FAR, 0).setY(10);
    _shadow->setPosition(-FAR, _counter->y() + _counter->height() / 2);
    _shadow->setAlpha(0);
}

void LevelScenery::addWindow() {
    const auto addView = [this](std::string_view name) {
        const bool isPackaged = Singleton::assetManager().hasTexture(name);
        addImage(layer(LAYER_WINDOW_BG), isPackaged ? name : "backup_background", placeOf("bg_holder"));
    };
    if (_mode == "clear_tiles") {  // this mode's picture is a bathtub outdoors, in front of a low wall
        constexpr float LOW_WALL = 100;
        const rt::Rect holder = placeOf("bg_holder");
        addView(_place.view);
        auto& wall = layer(LAYER_WINDOW_BG).add<rt::Tiled>(wallTexture());
        wall.setPosition(holder.x, holder.bottom() - LOW_WALL);
        wall.setBox({holder.width, LOW_WALL});
    }
    addView(_place.window);
    _shutter = &addImage(layer(LAYER_UI), "shutter", placeOf("shutter"));
    _shutter->setTouchable(false);

    // Customers come from behind the right wall; the left one is its mirror image.
    for (const int side : {0, 1}) {
        rt::Tiled& wall = layer(LAYER_UI).add<rt::Tiled>(texture("bar_wall"));
        wall.setPosition(side ? WIDTH : 0, _shutter->y());
        wall.setScaleX(side ? 1 : -1);
        wall.setTouchable(false);
        _walls[side] = &wall;
    }
}

rt::Texture LevelScenery::wallTexture() const {
    return texture(Singleton::assetManager().hasTexture(_place.wall) ? _place.wall : "grid_bg");
}

void LevelScenery::addStrips() {
    _gridBackground = &addStrip(LAYER_GRID_BG, wallTexture(), placeOf("grid_bg_holder").y);
    auto& shade = layer(LAYER_GRID_BG).add<rt::Quad>();
    shade.setVerticalGradient({INK, 0.05f}, {INK, 0.5f});
    shade.setY(_gridBackground->y());
    _boardShade = &shade;
    _boosterTable = &addStrip(LAYER_UI, texture("booster_background"), 0);
    _onTheTable = &layer(LAYER_UNDERBOARD).add<rt::Container>();
    addStrip(LAYER_UI, texture("iphonex_awning"), 0);
    _counter = &addStrip(LAYER_UI, texture(_mode == "path" ? "counter_top_orange" : "counter_top_grey"),
                         placeOf("bg_holder").bottom() - COUNTER_OVERLAP);
    _counter->setName("qz_counter");
    _counter->setVisible(_mode != "boss_battle");
}

rt::Tiled& LevelScenery::addStrip(Layer index, rt::Texture picture, float top) {
    auto& strip = layer(index).add<rt::Tiled>(std::move(picture));
    strip.setY(top);
    strip.setTouchable(false);
    return *_strips.emplace_back(&strip);
}

rt::Container& LevelScenery::addBanner(const rt::Rect& place, std::string_view textName, float fontSize) {
    auto& banner = layer(LAYER_TOP_UI).add<rt::Container>();
    banner.setVisible(false);
    banner.setTouchable(false);

    auto& plate = banner.add<rt::NineSlice>(texture("hud_pill"));
    plate.setPosition(place.origin());
    plate.setBox(place.size());
    const float room = place.width - place.height;  // the ends are round
    auto& text = banner.add<FLTextField>(room, place.height, "",
                                         rt::TextFormat{.font = "contemp_stroke_86", .size = fontSize});
    text.setName(std::string(textName));
    text.setWordWrap(false);
    text.setAutoScale(true);
    text.alignPivot();
    text.setPosition(place.center());
    return banner;
}

rt::Rect LevelScenery::placeOf(std::string_view holder) const {
    const SubObject* node = _layout.getChildByName(holder);
    if (!node) throw rt::LoadError(std::string(LAYOUT_NAME) + " has no node " + std::string(holder));
    const float left =
        float(node->x() * _layout.width) - (float(_layout.width) - WIDTH + float(node->width)) / 2;
    const float top = float(node->y() * _layout.height) - float(node->height) / 2;
    return {std::round(left), std::round(top), float(node->width), float(node->height)};
}

void LevelScenery::fitInto(rt::Size box) {
    const float height = float(_layout.height);
    setScale(std::min(box.width / WIDTH, box.height / height));
    setX((box.width - WIDTH * scale()) / 2);
    _inView = matrix().inverted().apply(rt::Rect::of(box)).inflated(2);

    for (rt::Tiled* strip : _strips) {
        strip->setX(_inView.x);
        strip->setWidth(_inView.width);
        strip->setOffset({WIDTH / 2 - strip->texture().width() / 2 - _inView.x, 0});
    }
    for (rt::Tiled* wall : _walls) wall->setWidth(-_inView.x);

    // A tall screen leaves more space around the board.
    const float spare = box.height / scale() - height;
    _gridBackground->setHeight(_inView.bottom() - _gridBackground->y());
    _boardShade->setX(_inView.x);
    _boardShade->setScale(_inView.width, _gridBackground->height());
    _boosterTable->setY(placeOf("qz_booster_table").y + spare);
    _onTheTable->setY(_boosterTable->y());
    const rt::Point middle = placeOf("qz_gameboard_holder").center();
    _boardContainer->setY(std::round(middle.y + spare / 2));
    if (!_boardCalledIn) _boardContainer->setX(_inView.x - WIDTH);
}

CastLayers LevelScenery::castLayers() const {
    return {layer(LAYER_CUSTOMERS), layer(LAYER_CUSTOMERS_FRONT), layer(LAYER_TOP_UI),
            layer(LAYER_GAMEBOARD_EFFECTS)};
}

CounterPlaces LevelScenery::counterPlaces() const {
    return {placeOf("qz_customer_enter_holder").origin() + rt::Point{50, 0},
            {placeOf("qz_customer_stop_1_holder").origin(), placeOf("qz_customer_stop_2_holder").origin(),
             placeOf("qz_customer_stop_3_holder").origin()}};
}

float LevelScenery::counterGlobalHeight() const {
    return _counter->globalBounds().center().y;
}

void LevelScenery::fitBoard(rt::Size cells) {
    constexpr float LARGEST = 1.2f, MARGIN = 24;
    const rt::Rect holder = placeOf("qz_gameboard_holder");
    const float room = std::min((holder.width - MARGIN) / (cells.width * GameConfig::BLOCK_SIZE),
                                holder.height / (cells.height * GameConfig::BLOCK_SIZE));
    _boardContainer->setScale(std::clamp(room, 1.f, LARGEST));
}

void LevelScenery::raiseShutter() {
    tween(*_shutter, 0.75).by(rt::Property::Y, -_shutter->height()).ease(rt::ease::SineOut).then([this] {
        _shutter->setVisible(false);
    });
}

void LevelScenery::slideBoardIn() {
    constexpr double WAIT = 0.5;
    _boardCalledIn = true;
    tween(*_boardContainer, BOARD_ARRIVAL_SECONDS - WAIT)
        .x(placeOf("qz_gameboard_holder").center().x)
        .delay(WAIT)
        .ease(rt::ease::back(rt::ease::Out, 1.1f));
}

void LevelScenery::setBannerText(std::string_view text) {
    _scoreBanner->childByName<rt::TextField>("score_slideout_text")->setText(text);
}

void LevelScenery::slideScoreBannerIn() {
    _scoreBanner->setVisible(true);
    tween(*_scoreBanner, 1).from(rt::Property::X, -_inView.width).ease(rt::ease::BackOut);
}

void LevelScenery::showLine(std::string_view text) {
    _line->setVisible(!text.empty());
    _line->childByName<rt::TextField>("level_line")->setText(text);
}

void LevelScenery::dimBoard() {
    undimBoard();
    tween(*_shadow, 0.5).alpha(0.55f);
    tween(*_shadow, 0.5).alpha(0).delay(4);
}

void LevelScenery::undimBoard() {
    rt::stopTweens(*_shadow);
    _shadow->setAlpha(0);
}

}  // namespace game

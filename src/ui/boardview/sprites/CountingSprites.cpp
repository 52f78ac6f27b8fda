#include "ui/boardview/sprites/CountingSprites.h"

#include "board/pieces/classes/CherryBombObject.h"
#include "board/session/Board.h"
#include "runtime/clock/Tween.h"
#include "runtime/text/TextField.h"
#include "services/Singleton.h"
#include "services/texts/FontsManager.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/EffectTools.h"
#include "ui/boardview/effects/GameEffectManager.h"

namespace game {
namespace {

// Coordinates are pixels of the drawing, which is twice as large as on the board.
struct SprayedPlace {
    rt::Point at;
    float rotation;
};
constexpr SprayedPlace CHIPS[]{{{88, 90}, -1.15f}, {{140, 32}, 0},  {{165, 95}, 0},     {{197, 279}, -2.28f},
                               {{59, 147}, 0.46f}, {{130, 125}, 2}, {{110, 68}, 1.75f}, {{75, -2}, 0.82f}};
constexpr SprayedPlace STARS[]{{{137, 36}, 0},
                               {{214, 79}, rt::radians(30)},
                               {{209, 161}, rt::radians(10)},
                               {{137, 192}, rt::radians(80)},
                               {{67, 161}, rt::radians(50)},
                               {{62, 79}, rt::radians(160)}};
constexpr rt::Point BATTERY_SLOTS[]{{9, 0}, {9, 39}, {9, 79}};
constexpr rt::Point BLOCK_CENTRE{CELL, CELL};

struct Bite {
    rt::Point at;
    rt::Name preset;
    rt::Name sound = "hm_sfx_nacho_platter_01";
};
constexpr Bite BITES[]{
    {{43.5f, 36.5f}, "nacho_yellow"},  {{31, 51.5f}, "nacho_orange"},
    {{109.5f, 67.5f}, "nacho_yellow"}, {{33, 75}, "nacho_orange"},
    {{45, 95.5f}, "nacho_yellow"},     {{94.5f, 98}, "nacho_yellow"},
    {{102, 36}, "nacho_orange"},       {{72, 26.5f}, "nacho_orange", "hm_sfx_nacho_platter_02"},
};

// The slices of the pie, in the order in which they are drawn.
struct Slice {
    Color color;
    rt::Name bubbles, burst;
    rt::Point at;
};
constexpr Slice SLICES[]{
    {Color::BLUE, "colorShotBlueBubbles", "colorShotBlueBurst", {49, 19}},
    {Color::RED, "colorShotRedBubbles", "colorShotRedBurst", {20, 19}},
    {Color::ORANGE, "colorShotOrangeBubbles", "colorShotOrangeBurst", {20, 37}},
    {Color::PURPLE, "colorShotVioletBubbles", "colorShotVioletBurst", {49, 37}},
    {Color::GREEN, "colorShotGreenBubbles", "colorShotGreenBurst", {49, 53}},
    {Color::YELLOW, "colorShotYellowBubbles", "colorShotYellowBurst", {20, 53}},
};
constexpr rt::Point ORANGE_OF_FIVE{35, 37};

rt::Image& addByCorner(rt::Container& into, std::string_view texture, rt::Point corner) {
    rt::Image& image = into.addChild(centredImage(texture, corner));
    image.setPivot({});
    return image;
}

}  // namespace

// ---- blocks ----

void Blocker2x2Sprite::takeHit(const happened::Hit& hit) {
    if (!hit.gone) changeTo(hit.piece);
    if (isMaster()) playParticles(std::min(hit.piece.explodeCount, model().data.asInt()), hit.gone);
}

double Blocker2x2Sprite::act(happened::Acted::Kind kind) {
    if (kind != happened::Acted::Reacts) return MatchSprite::act(kind);
    explodeComponents(model().explodeCount + 1);
    MatchSprite::showDebris();
    return 0;
}

void Blocker2x2Sprite::burstAt(rt::Point inBlock, std::initializer_list<rt::Name> presets) const {
    Singleton::gameEffectManager().burst(position() - pivot() + inBlock, presets);
}

void BrowniePlateSprite::addChips(rt::Container& into, int count) {
    into.addChild(centredImage("nacho_plate", BLOCK_CENTRE));
    for (int i = 0; i < std::min<int>(count, std::size(CHIPS)); ++i)
        addByCorner(into, i % 2 == 0 ? "nacho_chip_1" : "nacho_chip_2", CHIPS[i].at * 0.5f)
            .setRotation(CHIPS[i].rotation);
    into.addChild(centredImage("nacho_cheese_center", BLOCK_CENTRE));
}

void BrowniePlateSprite::setSprite(rt::Container& into) const {
    if (isMaster() && model().layerCount > 0) addChips(into, model().layerCount);
}

// Only a plate of eight ends with the big burst; a smaller plate just ends with its last bite.
void BrowniePlateSprite::playParticles(int explodeCount, bool) {
    constexpr int WHOLE = std::size(BITES);
    if (explodeCount > WHOLE) return;
    if (explodeCount == WHOLE) {
        burstAt(BLOCK_CENTRE, {"nacho_glow", "nacho_bowl", "nacho_cheese"});
        return playSound("hm_sfx_nacho_platter_03");
    }
    const Bite& bite = BITES[explodeCount];
    burstAt(bite.at, {bite.preset});
    playSound(bite.sound);
}

void DonutSprite::setSprite(rt::Container& into) const {
    if (!isMaster() || model().layerCount <= 0) return;
    into.addChild(centredImage("bundtCake", BLOCK_CENTRE));
    for (int i = 0; i < std::min<int>(model().layerCount - 1, std::size(STARS)); ++i) {
        rt::Image& star = addPicture(into, "bundtCakeStar", HALF_CELL);
        star.setPosition(STARS[i].at * 0.5f);
        star.setRotation(STARS[i].rotation);
    }
}

void DonutSprite::playParticles(int, bool gone) {
    if (gone) burstAt({CELL, 1.5f * CELL}, {"bundtCakeCrumbs"});
}

// ---- the pie ----

void ColorPieSprite::setSprite(rt::Container& into) const {
    MatchSprite::setSprite(into);
    const char* size = model().type() == GameObjectType::COLOR_PIE_5 ? "_5" : "_6";
    for (const Slice& slice : SLICES)
        if (model().variant >> int(slice.color) & 1)
            addPicture(into, std::string(inColor("rainbow_maker_", slice.color)) + size);
}

void ColorPieSprite::takeHit(const happened::Hit& hit) {
    changeTo(hit.piece);
    MatchSprite::takeHit(hit);
    if (hit.gone) Singleton::gameEffectManager().colorPieEffect(*this);
}

void ColorPieSprite::playParticles(unsigned slices) const {
    for (const Slice& slice : SLICES) {
        if (!(slices >> int(slice.color) & 1)) continue;
        const bool inTheMiddle =
            slice.color == Color::ORANGE && model().type() == GameObjectType::COLOR_PIE_5;
        Singleton::gameEffectManager().burst(position() - pivot() + (inTheMiddle ? ORANGE_OF_FIVE : slice.at),
                                             {slice.bubbles, slice.burst});
    }
}

// ---- fountains, bombs and shells ----

void BatterySpawnerSprite::setSprite(rt::Container& into) const {
    MatchSprite::setSprite(into);
    const bool hasColor =
        model().type() != GameObjectType::FOUNTAIN_PATH_GEMS_TARGET && isMatchColor(model().color);
    for (int i = 0; i < std::min<int>(model().explodeCount + 1, std::size(BATTERY_SLOTS)); ++i)
        addByCorner(into, inColor("bf_", hasColor ? model().color : Color::RANDOM), BATTERY_SLOTS[i] * 0.5f);
}

void CherryBombSprite::setSprite(rt::Container& into) const {
    addPicture(into, model().textureName(), CELL);
    if (inEditor()) return;
    const CherryBombObject::SpawnEntry entry = CherryBombObject::entryOnShow(model(), board());
    std::string icon(entry.asset);
    if (entry.types == GameObjectType::SEED) icon += '_' + std::to_string(entry.data.asInt());
    if (!entry.asset.empty()) addPicture(into, icon, CELL);
}

void CherryBombSprite::startIdling(rt::Container& pictures) {
    if (model().textureName() == rt::Name("M80_3")) {
        rt::Image& alarm = pictures.addChildAt(centredImage("M80_4", CELL_CENTRE), 1);
        alarm.setName(ORNAMENT);
        tween(alarm, 0.5).alpha(0).ease(rt::ease::Linear).endless().yoyo();
    }
    rt::Image& glow = addPicture(pictures, "M80_screen_glow", CELL);
    glow.setAlpha(0);
    tween(glow, 0.4).alpha(1).ease(rt::ease::Linear).then(removalOf(glow));
}

void SnailShellSprite::setSprite(rt::Container& into) const {
    const int turns = std::max<int>(model().variant, 1);
    const rt::Name look = turns == 1   ? rt::Name("hatching")
                          : turns == 2 ? rt::Name("waking")
                                       : rt::Name("layer_0");
    addPicture(into, namedTexture(look));
    const rt::TextFormat format{.font = FontsManager::getFontNameByLanguage(Fonts::contemp_white_86),
                                .size = 22,
                                .outlines = {{0x2a1050, 4.f}}};
    auto& number = into.add<rt::TextField>(CELL, 30.f, std::to_string(turns), format);
    number.alignPivot();
    number.setPosition(54, 53);
}

void SnailShellSprite::enterPlay() {
    MatchSprite::enterPlay();
    pictures().setScale(0);
    Singleton::gameEffectManager().growAndShrink(pictures(), rt::ease::ElasticOut, 2, 1);
}

}  // namespace game

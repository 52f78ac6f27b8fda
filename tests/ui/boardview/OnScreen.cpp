/*
 * Puts a board on the stage with the shipped pictures, fonts and particles, and lets a case play
 * it through touches. The constructor loads the assets, after which a case lays out a board and
 * calls show(), which adds a view and waits for rest. The view refers to the game inside the
 * board, so a new board needs a new view before the view is used again.
 */
#include "ui/boardview/OnScreen.h"

#include "data/formats/Json.h"
#include "runtime/touch/Input.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/sound/SoundNotification.h"
#include "services/texts/FontsManager.h"
#include "support/ShippedLevels.h"
#include "ui/effects/particles/ParticleEffects.h"

using namespace game;

namespace test {

std::string picturesOf(const rt::DisplayObject& object) {
    if (!object.visible() || object.name() == GameSprite::ORNAMENT) return "";
    if (const auto* image = dynamic_cast<const rt::Image*>(&object))
        return std::string(image->texture().name()) + " ";
    std::string names;
    if (const auto* container = dynamic_cast<const rt::Container*>(&object))
        for (const auto& child : container->children()) names += picturesOf(*child);
    return names;
}

OnScreen::OnScreen() : _ear(rt::make<Probe>()) {
    BaseAssetLoader& loader = Singleton::assetLoader();
    loader.enqueueFonts();
    loader.enqueuePermanentScenes({"loadingAssets", "perm", "game"});
    loader.enqueueParticles();
    bool loaded = false;
    loader.loadScenes(
        "test", [&loaded] { loaded = true; }, LoadDelay::None);
    // The scenes arrive by callback, so the clock must run until they are there. The fonts and
    // presets below are set up from what was loaded.
    ground.waitUntil([&loaded] { return loaded; });
    FontsManager::init();
    Singleton::particleEffects().parsePresets();
    _ear->on(bus(), SoundNotification::MESSAGE,
             [this](const SoundNotification& sound) { sounds.push_back(sound.soundName); });
}

std::shared_ptr<const LevelPlan> OnScreen::planOf(int levelId) {
    return LevelPlan::of(shippedLevel(levelId), boardConfig());
}

void OnScreen::show() {
    _board->load();
    addView();
}

void OnScreen::showLevel(std::shared_ptr<const LevelPlan> level, std::uint64_t seed) {
    // The one-piece picture is there just to create the game, into which the level is then loaded.
    board("r").game().loadLevel(std::move(level), {.seed = seed});
    addView();
}

void OnScreen::addView() {
    if (_view) _view->removeFromParent();
    _view = &ground.stage().add<GameView>(game());
    _view->setPosition(320, 740);
    game().board().start();
    settle();
}

GameSprite& OnScreen::spriteAt(int x, int y, int layer) {
    GameSprite* sprite = view().spriteAt({x, y}, layer);
    if (!sprite) throw std::runtime_error("there is no sprite at " + Cell{x, y}.position());
    return *sprite;
}

void OnScreen::swipe(int x, int y, Direction direction) {
    const rt::Point from = onStage({x, y});
    ground.runtime().input().press(from);
    // Goes 0.3 of the way to the neighbour, about 20 of 68, which is enough for a swipe.
    ground.runtime().input().move(rt::lerp(from, onStage(Cell{x, y}.towards(direction)), 0.3f));
    ground.runtime().input().release(from);
}

void OnScreen::settle() {
    const Board& board = game().board();
    // Lets a touch or a call made just before take effect, or the board could still seem to be at
    // rest.
    ground.wait(0.05);
    const auto atRest = [&board, &match = board.matchManager()] {
        // A match that is complete must also have ended; otherwise it is over as soon as it no
        // longer plays.
        const bool over = match.complete() ? match.ended() : !match.playing();
        return board.settled() && !board.isShowingPass() && (board.interactable() || over);
    };
    EXPECT_TRUE(ground.waitUntil(atRest, 300)) << board.getCurrentState();
}

void OnScreen::expectSpritesToAgreeWithTheModel() {
    ground.wait(2);  // waits for the last wobble and the last score
    int pieces = 0, shown = 0;
    game().board().forEachObject([&](const GameObject& piece) {
        if (piece.isHole()) return;
        SCOPED_TRACE(std::string(piece.type()) + " at " + piece.cell().position());
        const GameSprite* sprite = view().spriteOf(piece.id());
        // A failed ASSERT leaves just the lambda, so the remaining pieces are still checked.
        ASSERT_TRUE(sprite && sprite->parent() && sprite->visible());
        // A sprite with a front part has two children in the layers.
        pieces += sprite->front() ? 2 : 1;
        EXPECT_EQ(sprite->position(), view().centreOf(piece.cell()));
        // This cannon may be caught at any angle, so its rotation is not compared.
        const bool rocks = piece.is(GameObjectType::SPINACH_CANNON) && piece.state.variant;
        EXPECT_EQ(std::tuple(sprite->scale(), sprite->alpha(), rocks ? 0 : sprite->rotation()),
                  std::tuple(1.f, 1.f, 0.f));
        // A fresh sprite made from the model shows what the pictures should be.
        EXPECT_EQ(picturesOf(sprite->spriteContainer()), picturesOf(*view().cloneSprite(piece.look())));
    });
    for (int layer = 0; layer < GameObjectType::NUM_OF_LAYER; ++layer)
        shown += view().layer(layer).numChildren();
    // More children than pieces means that a sprite has outlived its piece.
    EXPECT_EQ(shown, pieces);
    EXPECT_EQ(view().effectsContainer().numChildren(), 0);
    EXPECT_EQ(ground.complaints(), std::vector<std::string>{});
}

}  // namespace test

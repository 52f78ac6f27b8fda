#include "features/level/screen/LevelDevTools.h"

#include "board/session/GameController.h"
#include "features/level/screen/GameMainScreen.h"
#include "features/level/screen/ParticleTestControl.h"
#include "features/level/tuning/HMPIDController.h"
#include "features/level/tuning/PIDWeightsDEVPopup.h"
#include "features/rewards/FirstTryWinConfigVO.h"
#include "features/store/SubscriptionManager.h"
#include "features/store/offers/DEVZivuzodeduOffer.h"
#include "features/tutorial/TutorialManager.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "runtime/touch/Keyboard.h"
#include "services/BuildConfig.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StartGameDef.h"
#include "services/device/PlatformUtil.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "services/texts/TimeFormat.h"
#include "ui/FLTextField.h"
#include "ui/boardview/animation/AnimationManager.h"
#include "ui/developer/MenuBar.h"

namespace game {
namespace {

constexpr float LEFT = 125, ENTRY_HEIGHT = 48;

MatchManager& match() {
    return Singleton::gameController().matchManager();
}

void addEntry(MenuBar& menu, std::string text, std::string shortcuts, std::function<void()> action) {
    menu.addChildTo(0, {.text = std::move(text),
                        .action = std::move(action),
                        .shortcuts = std::move(shortcuts),
                        .height = ENTRY_HEIGHT});
}

void addSpacer(MenuBar& menu) {
    menu.addChildTo(0, {.visible = false, .height = 30});
}

void shuffleBoard() {
    if (Board& board = Singleton::gameController().board(); board.interactable()) board.noMoves();
}

rt::TextField& addReadout(rt::Container& parent, std::string_view name, rt::Size size, float fontSize) {
    auto& text = parent.add<FLTextField>(
        size.width, size.height, "",
        rt::TextFormat{.font = "contemp_stroke_86", .size = fontSize, .hAlign = rt::HAlign::Left});
    text.setName(name);
    text.setPivot({});
    text.setTouchable(false);
    return text;
}

}  // namespace

void LevelDevTools::build() {
    Container::build();
    setPosition(LEFT, PlatformUtil::notchHeight());
    _scoreText = &addReadout(*this, "devScore", {300, 150}, 30);
    _scoreText->setY(25);
    update();
}

void LevelDevTools::update() {
    _scoreText->setText(
        "Score: " + std::to_string(Singleton::gameController().board().score()) +
        "\nCompletion: " + std::to_string(int(_screen.getCurrentLevelCompletionPercentage())) + "%");
}

void LevelDevTools::addMenu() {
    addSubscriptionExpiry();
    auto& menu = add<MenuBar>();
    menu.addTopLevelChild({.text = "Dev Tool", .shortcuts = "^v,^V"});
    addWins(menu);
    addCheats(menu);
    addWaysOut(menu);
}

// Only the first forced win of a round has an effect.
void LevelDevTools::addWins(MenuBar& menu) {
    addEntry(menu, "Win", "^1", [] {
        Singleton::tutorialManager().reset();
        Singleton::user().setTutorialLevelCompleted(RoundRecord::current().level);
        match().forceWin();
    });
    addEntry(menu, "Fanfare", "^3", [] { match().forceFanfare(); });
    if (FirstTryWinConfigVO::get()->enabled) return;

    addSpacer(menu);
    for (const int threshold : {0, 1, 2})
        addEntry(menu, std::to_string(threshold + 1) + " Star Win", "^" + std::to_string(threshold + 4),
                 [threshold] {
                     if (!match().complete()) match().forceStarWin(threshold);
                 });
}

void LevelDevTools::addCheats(MenuBar& menu) {
    addSpacer(menu);
    addEntry(menu, "God Mode", "^g,^G", [] { Singleton::gameController().toggleGodMode(); });
    addEntry(menu, "Cheat", "^c,^C", [] {
        bool& freeMove = Singleton::buildConfig().LEVEL_FREE_MOVE;
        Singleton::gameController().board().freeMove = freeMove = !freeMove;
    });
    addEntry(menu, "Shuffle Board", "", shuffleBoard);
    on(rt::runtime().stage(), rt::KEY_DOWN, [](const rt::KeyPress& press) {
        if (press.key == rt::Key::Up || press.key == rt::Key::PageUp) shuffleBoard();
    });
    addSpacer(menu);
    addEntry(menu, "Zivuzodedu Offer", "", [] { rt::make<DEVZivuzodeduOffer>()->addPopUp(); });
    addEntry(menu, "Particles", "", [this] { showParticles(); });
    if (!PIDConfigVO::get()->enabled) return;

    addSpacer(menu);
    addEntry(menu, "PID", "",
             [this] { rt::make<PIDWeightsDEVPopup>(_screen.tuning().getValues())->addPopUp(); });
    addSpacer(menu);
}

void LevelDevTools::showParticles() {
    if (!_particles) _particles = rt::make<ParticleTestControl>();
    addChild(_particles);
    _particles->setPosition(globalToLocal({}));
}

void LevelDevTools::addWaysOut(MenuBar& menu) {
    addEntry(menu, "Lose", "^2", [] { match().forceLose(); });
    addEntry(menu, "Restart", "^r,^R", [this] {
        Singleton::animationManager().reset();
        bus().send(NotificationType::START_GAME, {_screen.level(), true});
    });
    addEntry(menu, "Exit", "^e,^E", [] { bus().send(NotificationType::EXIT_GAME); });
}

void LevelDevTools::addSubscriptionExpiry() {
    _expiryText = &addReadout(*this, "devSubscription", {300, 40}, 22);
    _expiryText->setX(150);
    everyMs(1000, [this] {
        SubscriptionManager& subscriptions = Singleton::subscriptionManager();
        const double left =
            subscriptions.actualSubscription().expirationDateTime / 1000 - double(TimeFormat::timestamp());
        _expiryText->setText(subscriptions.isSubscriptionActive()
                                 ? "SubsExpiration: " + TimeFormat::formatTimeAbvSimplified(left)
                                 : "");
    });
}

}  // namespace game

#include "features/hub/MainMapScreen.h"

#include "board/session/GameController.h"
#include "features/level/MatchStarter.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/settings/SettingsPopUp.h"
#include "features/title/Scenery.h"
#include "runtime/Runtime.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Stage.h"
#include "services/BuildConfig.h"
#include "services/GameConfig.h"
#include "services/SessionFlagsVO.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/config/ConfigsModifier.h"
#include "services/config/ThemeManager.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "services/worlds/LevelDictionary.h"
#include "services/worlds/UserUtil.h"
#include "ui/effects/armatures/SkeletonAnimationManager.h"
#include "ui/popups/FLPopUpManager.h"

namespace game {
namespace {

constexpr rt::Color FADE_COLOR = 0x3a2699;
constexpr double FADE_SECONDS = 0.3;

std::string minutesAndSeconds(int seconds) {
    return std::to_string(seconds / 60) + (seconds % 60 < 10 ? ":0" : ":") + std::to_string(seconds % 60);
}

// The level after the last one won; once the levels have run out, the last there is.
int nextLevelId() {
    LevelDictionary& levels = BootstrapConfig::getLevelDictionary();
    int id = Singleton::user().unlockedLevelId();
    levels.loadLevelFilesToLevelDict(levels.getLevelFiles(UserUtil::getEpisodeNum(id)));
    while (id > 1 && !levels.find(id)) --id;
    return id;
}

class TopBar : public Scenery {
public:
    TopBar() : Scenery("HubTopBar", "hub_top_bar", Fit::Top) {}

private:
    void bind(rt::Binder& b) override {
        Scenery::bind(b);
        b.need("heart", _heart);
        b.need("lives", _lives);
        b.need("nextLife", _nextLife);
        b.need("coins", _coins);
        b.need("stars", _stars);
        b.need("settingsButton", _settingsButton);
        b.need("developerButton", _developerButton);
    }

    void build() override {
        Scenery::build();
        _heart->setTexture(Singleton::themeManager().getThemedTexture("hearth"), rt::Image::Fit::KeepSize);
        _developerButton->setVisible(Singleton::buildConfig().LEVEL_MAP_DEV_MODE_BUTTON);
        tap(_developerButton, [] { bus().send(NotificationType::SHOW_OLD_MAP_SCREEN); });
        tap(_settingsButton, [] { rt::make<SettingsPopUp>(SettingsPopUp::Place::Home)->displayPopUp(); });
        showBalances();
        every(0.25, [this] { showBalances(); });
        playLayoutTweens("onOpen");
    }

    void showBalances() {
        LifeManager& hearts = Singleton::lifeManager();
        const bool isFull = hearts.numLife() >= hearts.maxNumLife();
        _lives->setText(std::to_string(hearts.numLife()));
        _nextLife->setText(isFull ? localized("hub_hearts_full") : minutesAndSeconds(hearts.timeToSpawn()));
        _coins->setText(std::to_string(Singleton::user().getCurrencyBalance("coins")));
        _stars->setText(std::to_string(Singleton::user().totalStars()));
    }

    rt::Image* _heart = nullptr;
    rt::TextField* _lives = nullptr;
    rt::TextField* _nextLife = nullptr;
    rt::TextField* _coins = nullptr;
    rt::TextField* _stars = nullptr;
    ContainerButton* _settingsButton = nullptr;
    ContainerButton* _developerButton = nullptr;
};

class Deck : public Scenery {
public:
    Deck() : Scenery("HubDeck", "hub_deck", Fit::Bottom) {}

private:
    void bind(rt::Binder& b) override {
        Scenery::bind(b);
        b.need("nextLevelButton", _nextLevelButton);
        b.need("nextLevelText", _nextLevelText);
        b.need("speech", _speech);
        b.need("buttonHolder", _buttonHolder);
    }

    void build() override {
        Scenery::build();
        _sprite->setVisible(true);  // even the plainest stand-in for a broken layout leads to a level
        const int level = nextLevelId();
        const bool hasWonAll = Singleton::user().getLevelScore(level) > 0;
        _nextLevelText->setText(Singleton::textManager().getText("hub_level_button", level));
        _speech->setText(
            localized(hasWonAll ? "hub_all_done" : "hub_greeting_" + std::to_string(level % GREETINGS)));
        tap(_nextLevelButton, [level] { DisplayPreGamePopupUI(level).displayPopup(); });
        everyFrame([this](double seconds) { makeWayForPopups(seconds); });
        playLayoutTweens("onOpen");
    }

    // Popups have their own buttons just there.
    void makeWayForPopups(double seconds) {
        const auto step = float(seconds / FADE_SECONDS);
        _buttonHolder->setAlpha(_buttonHolder->alpha() + (FLPopUpManager::getCurrentPopUp() ? -step : step));
    }

    static constexpr int GREETINGS = 4;

    ContainerButton* _nextLevelButton = nullptr;
    rt::TextField* _nextLevelText = nullptr;
    rt::TextField* _speech = nullptr;
    rt::DisplayObject* _buttonHolder = nullptr;
};

}  // namespace

void MainMapScreen::initialize() {
    Singleton::configsModifier().tryEnableIfDeltaWasDelayed();
    Singleton::gameConfig().reCalculateMaxEpisodes();
    Singleton::user().settleOwedUnlock();
    Singleton::sessionFlags().isNormalLevel = Singleton::sessionFlags().isEoCLevel = false;

    Singleton::gameController().loadingGame = false;

    // Its pictures are few, so it needs no loading screen.
    Singleton::assetLoader().enqueueTemporaryScenes({"uiMap"});
    Singleton::skeletonAnimationManager().queueSkeletons({"orlo", "vessa", "nubbley"});
    Singleton::assetManager().loadQueueAtOnce();
    Singleton::skeletonAnimationManager().processLoadedSkeletons();

    add<Scenery>("hub_sky", Scenery::Fit::Cover);
    add<Deck>();
    add<TopBar>();
    fadeIn();

    rt::EventDispatcher& bus = Singleton::notificationDispatcher();
    on(bus, NotificationType::ANDROID_BACK_PRESSED, [] {
        if (!FLPopUpManager::getCurrentPopUp()) Singleton::popupFlowManager().showQuitAppPopup();
    });
    bus.send(NotificationType::MAP_ACTIVATED);
    after(0, [] {
        Singleton::notificationDispatcher().send(NotificationType::MAP_READY);
        Singleton::popupFlowManager().endOfContent();
    });
}

void MainMapScreen::fadeIn() {
    const rt::Size stage = rt::runtime().stage().size();
    auto& veil = add<rt::Quad>(stage.width, stage.height, FADE_COLOR);
    veil.setTouchable(false);
    tween(veil, FADE_SECONDS).alpha(0);
}

}  // namespace game

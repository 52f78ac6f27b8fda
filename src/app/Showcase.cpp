#include "app/Showcase.h"

#include "app/Match.h"
#include "features/level/popups/after/PostGameRevampPopup.h"
#include "features/level/popups/after/RetryRevampPopup.h"
#include "features/loading/LoadingGameScreen.h"
#include "features/navigation/UIManager.h"
#include "runtime/display/Stage.h"
#include "runtime/files/Folder.h"
#include "runtime/touch/Input.h"
#include "services/Singleton.h"
#include "services/bus/GameCommandDispatcher.h"
#include "services/bus/TutorialNotifications.h"
#include "ui/popups/FLPopUpManager.h"

#include <iostream>

namespace game {
namespace {

constexpr double PATIENCE_SECONDS = 30;
constexpr double LONGEST_LEVEL_SECONDS = 600;
constexpr double SECONDS_UNTIL_GUESTS_HAVE_ORDERED = 8;
constexpr double SECONDS_BETWEEN_PICTURES = 2.7;
constexpr int PICTURES_OF_PLAY = 4;

bool isOver() {
    return FLPopUpManager::hasPopupInQueue(PostGameRevampPopup::NAME) ||
           FLPopUpManager::hasPopupInQueue(RetryRevampPopup::NAME);
}

class Visitor {
public:
    Visitor(rt::Runtime& runtime, const rt::Folder& pictures) : _runtime(runtime), _pictures(pictures) {}

    void lookAtTitle() {
        waitFor("the title screen", [this] { return playButton() != nullptr; });
        _runtime.run(3);
        takePicture("title");
    }

    void pressPlay() {
        const rt::Point middle = playButton()->globalBounds().center();
        _runtime.input().press(middle);
        _runtime.step();
        _runtime.input().release(middle);
        waitFor("the first screen", [this] { return Singleton::inited() && !isLoading(); });
    }

    void watchLevel() {
        _runtime.run(SECONDS_UNTIL_GUESTS_HAVE_ORDERED);
        if (FLPopUpManager::pressBackKey()) _runtime.run(SECONDS_UNTIL_GUESTS_HAVE_ORDERED);  // closes a card
        takePicture("level");
        bus().send(NotificationType::TUTORIAL_SKIP);
        Singleton::gameCommandDispatcher().executeCommandFromString("autoplay");

        for (int i = 0; i < PICTURES_OF_PLAY && !waitUntil(isOver, SECONDS_BETWEEN_PICTURES); ++i)
            takePicture("playing");
        if (!waitUntil(isOver, LONGEST_LEVEL_SECONDS)) throw std::runtime_error("the level never ended");
        _runtime.run(SECONDS_BETWEEN_PICTURES);
        takePicture("result");
    }

    void goHome() {
        bus().send(NotificationType::FORCE_CLOSE_POPUPS);
        bus().send(NotificationType::EXIT_GAME);
        waitFor("the hub", [this] { return !isLoading(); });
        _runtime.run(2);
        takePicture("home");
    }

private:
    rt::DisplayObject* playButton() const {
        for (const char* name : {"_playNotLoginButton", "_playLoginButton"})
            if (auto* button = _runtime.stage().find(name); button && button->visible()) return button;
        return nullptr;
    }

    bool isLoading() const { return _runtime.stage().find(LoadingGameScreen::NAME); }

    bool waitUntil(const std::function<bool()>& condition, double atMostSeconds) {
        for (double waited = 0; !condition(); waited += rt::Runtime::FRAME_SECONDS) {
            if (waited >= atMostSeconds) return false;
            _runtime.step();
        }
        return true;
    }

    void waitFor(const std::string& what, const std::function<bool()>& condition) {
        if (!waitUntil(condition, PATIENCE_SECONDS)) throw std::runtime_error(what + " never came");
    }

    void takePicture(const std::string& subject) {
        const std::string file = std::to_string(++_picturesTaken) + "-" + subject + ".png";
        if (const std::error_code error = _pictures.write(file, _runtime.picture().toPng()))
            throw std::system_error(error, _pictures.root() + "/" + file);
        std::cout << "  " << file << std::endl;
    }

    rt::Runtime& _runtime;
    const rt::Folder& _pictures;
    int _picturesTaken = 0;
};

// Removes what an earlier showcase left, and nothing else.
void tidy(const rt::Folder& folder) {
    folder.remove("showcase-player");
    for (const std::string& file : folder.list())
        for (const char* subject : {"-title.png", "-level.png", "-playing.png", "-result.png", "-home.png"})
            if (std::string_view(file).substr(1) == subject) folder.remove(file);
}

}  // namespace

void runShowcase(rt::RuntimeOptions options, const LaunchOptions& launch, const std::string& folder) {
    const rt::Folder pictures(folder, rt::Folder::Access::ReadWrite);
    tidy(pictures);
    options.offScreen = true;
    options.time = rt::TimeSource(rt::TimeSource().now());
    if (options.storageFolder.empty()) {
        options.storageFolder = folder + "/showcase-player";
        // Only the showcase's own save may have a seed. With a seed, HostMachine draws a device key that
        // anybody can guess, and the server recognises the player by that key.
        options.seed = 1;
    }

    rt::Runtime runtime(std::move(options));
    const rt::Ref<Match> match = rt::make<Match>(launch);
    Visitor visitor(runtime, pictures);
    visitor.lookAtTitle();
    visitor.pressPlay();
    if (Singleton::uiManager().activeScreenID() == ScreenID::GAME_MAIN_SCREEN) visitor.watchLevel();
    visitor.goHome();
    std::cout << "The pictures are in " << folder << std::endl;
}

}  // namespace game

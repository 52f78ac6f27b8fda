#include "app/editor/objects/ConfigsScreen.h"

#include "app/editor/objects/ConfigScreens.h"

namespace game {

void ConfigsScreen::initialize() {
    _stack = &add<rt::StackScreenNavigator>();
    const auto main = rt::make<MainConfigScreen>();
    on(*main, MainConfigScreen::EDIT_GAME_OBJECT_CONFIG, [this] { showGameObjects(); });
    _stack->pushScreen("mainConfigScreen", main);
}

void ConfigsScreen::showGameObjects() {
    const auto list = rt::make<GameObjectConfigScreen>();
    on(*list, GameObjectConfigScreen::EDIT_GAME_OBJECT, [this](const std::string& key) {
        _stack->pushScreen("editGameObjectScreen", rt::make<EditGameObjectScreen>(key));
    });
    _stack->pushScreen("gameObjectConfigScreen", list);
}

void ConfigsScreen::layout(rt::Size box) {
    _stack->setSize(box.width, box.height);
}

}  // namespace game

#include "services/player/GameSetting.h"

#include "services/BuildConfig.h"
#include "services/ServicesManager.h"
#include "services/Singleton.h"
#include "services/gs/GS.h"

namespace game {

GameSetting& Singleton::gameSetting() {
    return service<GameSetting>();
}

bool GameSetting::isOn(std::string_view field) {
    return !Singleton::buildConfig().MUTE_AUDIO && Singleton::gs().recover(NAME)[field].toBool(true);
}

void GameSetting::set(std::string_view field, bool on) {
    rt::Value switches = Singleton::gs().recover(NAME);
    Singleton::gs().persist(NAME, 0, switches.set(field, on));
}

}  // namespace game

#include "standin/settings/GameSetting.h"

#include "app/BuildConfig.h"
#include "app/ServicesManager.h"
#include "app/Singleton.h"
#include "standin/gs/GS.h"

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

#include "services/player/GameSetting.h"

#include "services/BuildConfig.h"
#include "services/gs/GS.h"

namespace game {

GameSetting& Singleton::gameSetting() {
    return service<GameSetting>();
}

void GameSetting::injectDependencies(ServicesManager&) {
    recover(NAME, 0, Singleton::gs().recover(NAME));  // the settings of the first release
    _registration = Singleton::gs().persistence().registerObject(*this);
}

bool GameSetting::musicOn() const {
    return _musicOn && !Singleton::buildConfig().MUTE_AUDIO;
}

bool GameSetting::soundOn() const {
    return _soundOn && !Singleton::buildConfig().MUTE_AUDIO;
}

void GameSetting::change(bool& field, bool on) {
    field = on;
    store();
}

void GameSetting::store() {
    Singleton::gs().persistence().persist(defaultKey());
}

void GameSetting::recover(std::string_view, int, const rt::Value& blob) {
    _musicOn = blob["_musicOn"].toBool(_musicOn);
    _soundOn = blob["_soundOn"].toBool(_soundOn);
    _vibrateOn = blob["_vibrateOn"].toBool(_vibrateOn);
}

rt::Value GameSetting::persist(std::string_view) {
    return rt::Value::object({{"_musicOn", _musicOn}, {"_soundOn", _soundOn}, {"_vibrateOn", _vibrateOn}});
}

}  // namespace game

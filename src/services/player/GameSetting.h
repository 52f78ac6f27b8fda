#pragma once
#include "services/ServicesManager.h"
#include "services/gs/state/Persistence.h"

namespace game {

// The player's settings, saved on this device. Popups change them through the sound service.
class GameSetting : public IService, private Persistable {
public:
    static constexpr rt::Name NAME = "GameSetting";

    void injectDependencies(ServicesManager&) override;

    bool musicOn() const;  // music and sound are off in a muted build
    bool soundOn() const;
    bool vibrateOn() const { return _vibrateOn; }
    void setMusicOn(bool on) { change(_musicOn, on); }
    void setSoundOn(bool on) { change(_soundOn, on); }
    void setVibrateOn(bool on) { change(_vibrateOn, on); }
    void store();  // saves on the next turn of the main loop

private:
    std::string_view defaultKey() const override { return "com.fernlight.match.config.GameSetting"; }
    void recover(std::string_view key, int storedVersion, const rt::Value& blob) override;
    rt::Value persist(std::string_view key) override;
    void change(bool& field, bool on);

    bool _musicOn = true, _soundOn = true, _vibrateOn = true;
    PersistenceHandle _registration;
};

}  // namespace game

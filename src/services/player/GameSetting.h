// STAND-IN
#pragma once
#include "runtime/core/Object.h"

namespace game {

// The player's switches for music and sound, kept on this device.
class GameSetting : public rt::Object {
public:
    static constexpr rt::Name NAME = "GameSetting";

    bool musicOn() const { return isOn("_musicOn"); }
    bool soundOn() const { return isOn("_soundOn"); }
    void setMusicOn(bool on) { set("_musicOn", on); }
    void setSoundOn(bool on) { set("_soundOn", on); }

private:
    static bool isOn(std::string_view field);
    static void set(std::string_view field, bool on);
};

}  // namespace game

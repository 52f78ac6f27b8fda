// The messages on the bus that the sound service handles.
#pragma once
#include "data/Record.h"
#include "runtime/core/EventDispatcher.h"
#include "runtime/core/Message.h"
#include "runtime/sound/Sound.h"
#include "services/Singleton.h"

#include <functional>

namespace game {

// A request to play a sound. In a document, the sound's id alone is enough.
struct SoundNotification {
    static constexpr rt::Message<SoundNotification> MESSAGE{"soundNotification"};

    std::string soundName;
    double soundDelay = 0;            // seconds
    bool soundMultiple = true;        // if the sound starts again: true plays it twice, false in its place
    bool soundInterruptable = false;  // whether a request starts the sound again while it is still playing
    std::function<void()> soundCallback;

    static void play(std::string_view soundName) { bus().send(MESSAGE, {std::string(soundName)}); }
};

void fromValue(const rt::Value&, SoundNotification&);

struct SoundAdded {
    static constexpr rt::Message<SoundAdded> MESSAGE{"soundAdded"};

    std::string soundName;
    rt::Sound soundFile;
};

}  // namespace game

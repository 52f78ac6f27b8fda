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
    bool soundMultiple = true;        // a second start plays beside the first; false: in its place
    bool soundInterruptable = false;  // false: the sound cannot be started again while it plays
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

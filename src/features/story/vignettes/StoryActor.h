#pragma once
#include "ui/effects/armatures/SkelrigElement.h"

namespace game {

// One of the cast on a stage. Its rig has two states for each mood, to listen and to talk: "glad" and
// "glad_talk". In a layout: {"cls": "StoryActor", "rig": "actor_orlo", "voice": a sound}. Its position is the
// point between its feet.
class StoryActor : public SkelrigElement {
public:
    StoryActor(std::string_view rig, std::string voice)
        : SkelrigElement(rig, nullptr, Load::Yes), _voice(std::move(voice)) {}

    const std::string& mood() const { return _mood; }
    void setMood(std::string_view);
    void talk();  // for a moment, then it listens again
    const std::string& voice() const { return _voice; }
    const rt::DisplayObject* hand() const;  // the hand towards the other actor; null until the rig is loaded

private:
    void build() override;
    void listen() { seekAndPlay(rt::Name::of(_mood)); }

    std::string _voice, _mood = "calm";
};

}  // namespace game

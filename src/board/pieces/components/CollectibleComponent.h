#pragma once
#include "board/model/GameObject.h"

// Every piece has this component. It decides whether the piece may still count for a goal.
namespace game::CollectibleComponent {

inline bool collected(const GameObject& piece) {
    const ComponentSettings::Collectible& settings = piece.settings().collectible;
    if (settings.repeatable) return false;
    return piece.state.collected || (settings.layer != -1 && piece.layerCount() >= settings.layer);
}

inline void markCollected(GameObject& piece) {
    piece.state.collected = true;
}

}  // namespace game::CollectibleComponent

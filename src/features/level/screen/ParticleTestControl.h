#pragma once
#include "ui/lists/ScrollContainerList.h"

namespace game {

// For developers: a button for each particle preset, which bursts it over the board.
class ParticleTestControl : public ScrollContainerList {
private:
    void build() override;
    void addPad(float height, std::string_view label, rt::Action);
};

}  // namespace game

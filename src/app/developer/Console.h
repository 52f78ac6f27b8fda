// STAND-IN
#pragma once
#include "runtime/controls/TextInput.h"

namespace game {

// A line for text commands, which F1 brings and takes away.
class Console : public rt::TextInput {
private:
    void build() override;
    void spanStage();
    void toggle();
};

}  // namespace game

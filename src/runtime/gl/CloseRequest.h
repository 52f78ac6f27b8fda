#pragma once

#include "runtime/core/Message.h"

namespace rt {

// Sent on the stage. A listener that stops it keeps the program running.
inline constexpr Message<> CLOSING{"closing"};

void requestClose();  // what the window's close button does

}  // namespace rt

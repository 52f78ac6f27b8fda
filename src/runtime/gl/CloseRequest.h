#pragma once

#include "runtime/core/Message.h"

namespace rt {

// Sent on the stage before the program closes. A listener that stops this event keeps the program running.
inline constexpr Message<> CLOSING{"closing"};

void requestClose();  // what the window's close button does

}  // namespace rt

#pragma once

namespace rt {

// Whether a cable or a radio of this machine is up and has an address. It says nothing of what lies beyond.
bool hasNetworkLink();

}  // namespace rt

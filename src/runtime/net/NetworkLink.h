#pragma once

namespace rt {

// Whether a cable or a radio of this machine is up and has an address, not whether it reaches anything.
bool hasNetworkLink();

}  // namespace rt

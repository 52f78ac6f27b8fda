#pragma once

namespace rt {

// Whether a network device of this machine is up and has an address. It may still reach no server.
bool hasNetworkLink();

}  // namespace rt

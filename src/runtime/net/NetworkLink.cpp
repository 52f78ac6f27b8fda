#include "runtime/net/NetworkLink.h"

#include <ifaddrs.h>
#include <net/if.h>

namespace rt {
namespace {

bool leadsOutside(const ifaddrs& interface) {
    if (!interface.ifa_addr || (interface.ifa_flags & IFF_LOOPBACK)) return false;
    const int family = interface.ifa_addr->sa_family;
    return (interface.ifa_flags & IFF_RUNNING) && (family == AF_INET || family == AF_INET6);
}

}  // namespace

bool hasNetworkLink() {
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0) return true;  // if the links cannot be listed, assume that there is one
    const std::unique_ptr<ifaddrs, void (*)(ifaddrs*)> interfaces(first, freeifaddrs);

    for (const ifaddrs* interface = first; interface; interface = interface->ifa_next)
        if (leadsOutside(*interface)) return true;
    return false;
}

}  // namespace rt

#include "data/Errors.h"

#include <cstdio>
#include <cstdlib>

namespace rt {

static BrokenPromisePolicy policy = BrokenPromisePolicy::Throw;

void onBrokenPromise(BrokenPromisePolicy chosen) {
    policy = chosen;
}

void broken(std::string_view what, std::string_view detail) {
    std::string message(what);
    if (!detail.empty()) message.append(": ").append(detail);
    if (policy == BrokenPromisePolicy::Throw) throw BrokenPromise(message);
    std::fprintf(stderr, "Broken promise: %s\n", message.c_str());
    std::abort();
}

}  // namespace rt

#pragma once
#include <cstddef>
#include <functional>

namespace pack {

// Calls `work` with every index below `count`, on as many cores as are idle; calls may nest. When all are
// done, the first exception that one of them threw is thrown again.
void inParallel(std::size_t count, const std::function<void(std::size_t)>& work);

}  // namespace pack

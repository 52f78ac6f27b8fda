#include "core/Parallel.h"

#include <atomic>
#include <mutex>
#include <thread>
#include <vector>

namespace pack {
namespace {

std::atomic<int> idleCores = int(std::thread::hardware_concurrency()) - 1;

bool takeIdleCore() {
    if (idleCores-- > 0) return true;
    ++idleCores;
    return false;
}

}  // namespace

void inParallel(std::size_t count, const std::function<void(std::size_t)>& work) {
    std::atomic<std::size_t> next = 0;
    std::exception_ptr failure;
    std::once_flag firstFailure;
    const auto workOnNext = [&] {
        const std::size_t index = next++;
        try {
            if (index < count) work(index);
        } catch (...) {
            std::call_once(firstFailure, [&] { failure = std::current_exception(); });
        }
    };
    const auto help = [&] {
        while (next < count) workOnNext();
        ++idleCores;
    };

    std::vector<std::thread> helpers;
    while (next < count) {
        while (helpers.size() + next + 1 < count && takeIdleCore()) helpers.emplace_back(help);
        workOnNext();
    }
    ++idleCores;  // this thread's core, while it waits
    for (std::thread& helper : helpers) helper.join();
    --idleCores;
    if (failure) std::rethrow_exception(failure);
}

}  // namespace pack

#include "support/Allocations.h"

#include <cstdlib>
#include <new>

namespace {
thread_local long allocations = 0;
}

#ifdef __SANITIZE_ADDRESS__
// The sanitizer keeps its own new and delete, with all their checks, and calls this for each allocation.
extern "C" void __sanitizer_malloc_hook(const volatile void*, std::size_t) {
    ++allocations;
}
#else
[[gnu::noinline]] void* operator new(std::size_t bytes) {
    ++allocations;
    if (void* memory = std::malloc(bytes)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept {
    std::free(memory);
}
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept {
    std::free(memory);
}
#endif

namespace test {

Allocations::Allocations() : _before(allocations) {}

long Allocations::count() const {
    return allocations - _before;
}

}  // namespace test

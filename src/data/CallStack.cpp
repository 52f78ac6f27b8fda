#include "data/ObjectUtil.h"

#include <backtrace.h>
#include <cxxabi.h>
#include <execinfo.h>
#include <memory>

namespace rt::ObjectUtil {
namespace {

const char* symbolAt(void* returnAddress) {
    const auto ignoreError = [](void*, const char*, int) {};
    const auto keepName = [](void* found, std::uintptr_t, const char* name, std::uintptr_t, std::uintptr_t) {
        *static_cast<const char**>(found) = name;
    };
    static backtrace_state* const program = backtrace_create_state(nullptr, true, ignoreError, nullptr);
    const char* symbol = nullptr;
    if (program)
        backtrace_syminfo(program, std::uintptr_t(returnAddress) - 1, keepName, ignoreError, &symbol);
    return symbol;
}

std::string functionNamedBy(const char* symbol) {
    const std::unique_ptr<char, decltype(&std::free)> signature(
        abi::__cxa_demangle(symbol, nullptr, nullptr, nullptr), std::free);
    const std::string name = signature ? signature.get() : symbol;
    return name.substr(0, name.rfind('(')) + "()";
}

}  // namespace

std::optional<std::string> getCallee(int callStackIndex) {
    constexpr int DEEPEST = 128;
    void* frames[DEEPEST];
    const std::span<void*> stack(frames, backtrace(frames, DEEPEST));

    // Counts from the caller of getCallee, because a sanitizer may put its own frame on top of the stack.
    const auto caller = std::ranges::find(stack, __builtin_return_address(0));
    if (callStackIndex < 2 || callStackIndex - 2 >= stack.end() - caller) return std::nullopt;
    const char* symbol = symbolAt(caller[callStackIndex - 2]);
    return symbol ? std::optional(functionNamedBy(symbol)) : std::nullopt;
}

}  // namespace rt::ObjectUtil

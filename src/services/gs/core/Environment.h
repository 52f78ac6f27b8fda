#pragma once
#include "runtime/core/Object.h"

namespace game::gs {

// The descriptor with which the client was started.
class DefaultEnvironment : public rt::Object {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.environment.Environment";

    void init(rt::Value descriptor);
    const rt::Value& startupInfo() const;

    // These add the identifier of an additional client to its names: "store-2", "cache/2".
    std::string qualify(std::string_view name) const;
    std::string qualifyPath(std::string_view path) const;
    std::string qualifyMessage(std::string_view message) const;

private:
    rt::Value _descriptor;
    int _identifier = 0;
};
using Environment = DefaultEnvironment;

}  // namespace game::gs

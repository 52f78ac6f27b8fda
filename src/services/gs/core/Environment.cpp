#include "services/gs/core/Environment.h"

#include "services/gs/core/APIError.h"
#include "services/gs/core/Injector.h"

namespace game::gs {

static const Injectable<DefaultEnvironment> CLASS{"com.vantor.gs.environment.DefaultEnvironment"};

void DefaultEnvironment::init(rt::Value descriptor) {
    if (!_descriptor.isAbsent()) throw APIError("DefaultEnvironment has already been initialized");
    _descriptor = std::move(descriptor);
    _identifier = _descriptor["identifier"].toInt();
}

const rt::Value& DefaultEnvironment::startupInfo() const {
    if (_descriptor.isAbsent()) throw APIError("startupInfo not set");
    return _descriptor;
}

std::string DefaultEnvironment::qualify(std::string_view name) const {
    return _identifier == 0 || name.empty() ? std::string(name) : sprintf("%s-%s", name, _identifier);
}

std::string DefaultEnvironment::qualifyPath(std::string_view path) const {
    if (_identifier == 0) return std::string(path);
    return sprintf(path.ends_with('/') ? "%s%s" : "%s/%s", path, _identifier);
}

std::string DefaultEnvironment::qualifyMessage(std::string_view message) const {
    return _identifier == 0 ? std::string(message) : sprintf("****** %s ******: %s", _identifier, message);
}

}  // namespace game::gs

// STAND-IN
#pragma once
#include "data/Log.h"
#include "runtime/core/Object.h"

namespace game {

// Reports of errors stay in the local log.
class CrashUploader : public rt::Object {
public:
    static constexpr rt::Name NAME = "CrashUploader";

    void pushScreenId(std::string_view) {}
    void uploadErrorException(std::string_view error) { _lastError = error; }
    void uploadErrorCustomText(std::string_view text) {
        rt::getLogger("CrashUploader").info("%s", std::string(text).c_str());
    }
    const std::string& lastError() const { return _lastError; }

private:
    std::string _lastError;
};

class CrashlyticsManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "CrashlyticsManager";

    void init() {}
    void error(std::string_view) {}
};

}  // namespace game

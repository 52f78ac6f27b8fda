#pragma once
#include "runtime/core/Object.h"

namespace game {

// Recognises the first run after the installation and after an update. Request it only after the saved game
// has been read.
class VersionChangeNotifier : public rt::Object {
public:
    static constexpr rt::Name NAME = "com.fernlight.match.controller.VersionChangeNotifier";

    bool isInstalled() const { return _isInstalled; }  // true in the very first run
    void setIsInstalled(bool installed) { _isInstalled = installed; }
    bool versionChanged() const { return _currentVersion != _previousVersion; }
    const std::string& currentVersion() const { return _currentVersion; }
    const std::string& previousVersion() const { return _previousVersion; }

private:
    void build() override;

    std::string _currentVersion;
    std::string _previousVersion;
    bool _isInstalled = false;
};

}  // namespace game

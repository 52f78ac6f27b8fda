// STAND-IN
#pragma once
#include "data/Value.h"
#include "runtime/core/Object.h"

namespace game {

// No campaign ever arrives.
class CRMManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "CRMManager";

    void init() {}
    bool hasPopup() const { return campaignShowing; }
    bool hasMapBadge() const { return false; }
    void forceClose() { campaignShowing = false; }
    void endOfContent() {}

    bool campaignShowing = false;  // for a test
};

// The link that opened the app, until somebody acts on it.
class DeepLinkCommand : public rt::Object {
public:
    static constexpr rt::Name NAME = "DeepLinkCommand";

    void init(std::string_view url) { _pending = url; }
    const std::string& pending() const { return _pending; }

private:
    std::string _pending;
};

}  // namespace game

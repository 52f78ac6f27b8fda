#pragma once
#include "data/Value.h"

#include <memory>

namespace game::gs {

// Who buys, and on what kind of device, as the game-services client knows it. The game's own analytics client
// has a helper of its own, with other attributes.
class GSPlatformHelper {
public:
    virtual ~GSPlatformHelper() = default;

    virtual std::string_view getPlatformName() const = 0;
    virtual std::string getUserId() const = 0;
    virtual std::string getRealUserId() const = 0;  // the first one that this installation saw
    virtual rt::Value getAllUserId() const = 0;
    virtual rt::Value getAllAtributes() const = 0;
    virtual std::string getQueryString() const = 0;
    virtual bool canRecordTransaction() const { return true; }
    virtual std::string getAdvertisingId() const { return {}; }
    std::string getSource() const { return _analytics["httpReferer"].toString(); }

protected:
    explicit GSPlatformHelper(rt::Value analytics) : _analytics(std::move(analytics)) {}

    const rt::Value _analytics;
};

namespace PlatformHelperFactory {
// `analytics` is that member of the descriptor. Throws an APIError where the player cannot be identified.
std::unique_ptr<GSPlatformHelper> getPlatformHelper(const rt::Value& analytics);
}  // namespace PlatformHelperFactory

}  // namespace game::gs

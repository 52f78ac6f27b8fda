#pragma once
#include "data/Value.h"

#include <memory>

namespace game::gs {

// Identifies the buyer and the kind of device, for the game-services client. The game's own analytics client
// has another helper, with other attributes.
class GSPlatformHelper {
public:
    virtual ~GSPlatformHelper() = default;

    virtual std::string_view getPlatformName() const = 0;
    virtual std::string getUserId() const = 0;
    virtual std::string getRealUserId() const = 0;  // the first id on this installation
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
// `analytics` is the descriptor's member of that name. Throws an APIError on the web page and the
// desktop if `analytics` has no facebookId.
std::unique_ptr<GSPlatformHelper> getPlatformHelper(const rt::Value& analytics);
}  // namespace PlatformHelperFactory

}  // namespace game::gs

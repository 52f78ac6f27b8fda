#pragma once
#include "features/store/platform/IStore.h"

namespace game {

namespace StoreFactory {
constexpr std::string_view PLATFORM_ANDROID = "android", PLATFORM_IOS = "ios", PLATFORM_AMAZON = "amazon";
constexpr std::string_view PLATFORM_FACEBOOK = "facebook", PLATFORM_FAKE = "fake";

rt::Ref<IStore> getStoreImplementation(const std::vector<StoreProduct>&, std::string_view platform,
                                       IStorePersistence* = nullptr);
}  // namespace StoreFactory

// Creates and owns the store of this platform.
class StoreWrapper : public rt::Object {
public:
    static constexpr rt::Name NAME = "StoreWrapper";

    // `onPurchaseFulfilled` is called for every payment, before any other listener.
    static void initStore(std::vector<StoreProduct>, std::string_view platform, IStorePersistence*,
                          rt::Function<void(const StoreEvent&)> onPurchaseFulfilled);
    static IStore* store();  // null before initStore

private:
    rt::Ref<IStore> _store;
};

}  // namespace game

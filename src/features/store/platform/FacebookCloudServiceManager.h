#pragma once
#include "features/store/platform/IStore.h"
#include "services/ServicesManager.h"

namespace game {

class FacebookAdvertisementManager;

// Switches the game to the store and the adverts of the social network's cloud games. None of our builds runs
// there: the service is created with `Support::Off`, and does nothing.
class FacebookCloudServiceManager : public IService {
public:
    static constexpr rt::Name NAME = "FacebookCloudServiceManager";
    enum class Support { Off, On };

    explicit FacebookCloudServiceManager(Support support = Support::Off)
        : _supported(support == Support::On) {}

    void injectDependencies(ServicesManager&) override;
    void setStoreProducts(std::vector<StoreProduct> products) { _storeProducts = std::move(products); }
    void setOnPurchaseSuccess(std::function<void(const StoreEvent&)> handler) {
        _onPurchaseSuccess = std::move(handler);
    }
    void init();

    bool isSupported() const { return _supported; }
    bool isConnected() const { return _initialized; }
    // Null if the platform is not supported.
    FacebookAdvertisementManager* facebookAdManager() const { return _facebookAdManager; }

    static void log(std::string line) { _logList.push_back(std::move(line)); }
    static void clearLog() { _logList.clear(); }
    static const std::vector<std::string>& logList() { return _logList; }

private:
    const bool _supported;
    bool _initialized = false;
    FacebookAdvertisementManager* _facebookAdManager = nullptr;
    std::vector<StoreProduct> _storeProducts;
    std::function<void(const StoreEvent&)> _onPurchaseSuccess;
    static inline std::vector<std::string> _logList;
};

}  // namespace game

// The interfaces through which timed features ask about the rest of the game
//
// The requirements and rules of timed features use these interfaces, so that a test can replace the clock,
// the network or the player. The running game passes the constants at the end of this file:
//
//     IsNetworkAvailableRequirement{NETWORK}
#pragma once
#include "data/Value.h"
#include "services/player/ITimeProvider.h"

#include <string>
#include <string_view>
#include <vector>

namespace game {

struct INetworkProvider {
    virtual bool isNetworkAvailable() const = 0;

protected:
    ~INetworkProvider() = default;
};

struct IDLCProvider {
    virtual bool isDownloaded(const std::vector<std::string>& assets) const = 0;
    virtual bool isAllDownloaded() const = 0;

protected:
    ~IDLCProvider() = default;
};

struct IUserLevelProvider {
    virtual int getUserCurrentLevel() const = 0;
    virtual int getMaxLevelAvailable() const = 0;

protected:
    ~IUserLevelProvider() = default;
};

struct IAssetLoaderProvider {
    virtual void load(const std::vector<std::string>& scenes) const = 0;

protected:
    ~IAssetLoaderProvider() = default;
};

struct IUserFeatureProvider {
    virtual rt::Value setFeatureData(std::string_view key, rt::Value data) const = 0;  // returns the value
    virtual rt::Value getFeatureData(std::string_view key) const = 0;

protected:
    ~IUserFeatureProvider() = default;
};

// ---- in the running game ----

struct TimeWrapper final : ITimeProvider {
    rt::Milliseconds getTime() const override;  // the device's time
};

struct NetworkWrapper final : INetworkProvider {
    bool isNetworkAvailable() const override;
};

struct DLCWrapper final : IDLCProvider {  // for atlases
    bool isDownloaded(const std::vector<std::string>& atlases) const override;
    bool isAllDownloaded() const override;
};

struct StickersWrapper final : IDLCProvider {
    bool isDownloaded(const std::vector<std::string>& ids) const override;
    bool isAllDownloaded() const override;
};

struct UserLevelWrapper final : IUserLevelProvider {
    int getUserCurrentLevel() const override;
    int getMaxLevelAvailable() const override;
};

// Adds the scenes to the next load, and keeps all scenes that are already loaded.
struct AssetLoaderWrapper final : IAssetLoaderProvider {
    void load(const std::vector<std::string>& scenes) const override;
};

// The player's record of one feature.
class UserFeatureWrapper final : public IUserFeatureProvider {
public:
    constexpr explicit UserFeatureWrapper(std::string_view featureName) : _featureName(featureName) {}
    rt::Value setFeatureData(std::string_view key, rt::Value data) const override;
    rt::Value getFeatureData(std::string_view key) const override;

private:
    std::string_view _featureName;
};

inline constexpr TimeWrapper DEVICE_TIME;
inline constexpr NetworkWrapper NETWORK;
inline constexpr DLCWrapper DOWNLOADS;
inline constexpr StickersWrapper STICKER_DOWNLOADS;
inline constexpr UserLevelWrapper USER_LEVEL;
inline constexpr AssetLoaderWrapper ASSET_LOADER;

}  // namespace game

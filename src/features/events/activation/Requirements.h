// The conditions for a timed feature to be on. Conditions for a single feature are in that feature's folder.
#pragma once
#include "features/events/activation/Providers.h"

#include <memory>

namespace game {

enum class RequirementResult {
    TRUE,      // the feature is on; the remaining requirements are ignored
    FALSE,     // the feature is off; the remaining requirements are ignored
    CONTINUE,  // the next requirement decides; after the last one, the feature is on
};

struct IRequirement {
    virtual ~IRequirement() = default;
    virtual RequirementResult evaluate() const = 0;
};

using Requirements = std::vector<std::unique_ptr<const IRequirement>>;

inline RequirementResult continueIf(bool met) {
    return met ? RequirementResult::CONTINUE : RequirementResult::FALSE;
}

class ConfigEnabledRequirement : public IRequirement {
public:
    template <class ConfigVO>
    explicit ConfigEnabledRequirement(const ConfigVO& config) : _enabled(config.enabled) {}
    RequirementResult evaluate() const override { return continueIf(_enabled); }

private:
    bool _enabled;
};

class IsDLCDownloadedRequirement : public IRequirement {
public:
    IsDLCDownloadedRequirement(const IDLCProvider& downloads, std::vector<std::string> assets)
        : _downloads(downloads), _assets(std::move(assets)) {}
    RequirementResult evaluate() const override { return continueIf(_downloads.isDownloaded(_assets)); }

private:
    const IDLCProvider& _downloads;
    std::vector<std::string> _assets;
};

class AllDLCDownloadedRequirement : public IRequirement {
public:
    explicit AllDLCDownloadedRequirement(const IDLCProvider& downloads) : _downloads(downloads) {}
    RequirementResult evaluate() const override { return continueIf(_downloads.isAllDownloaded()); }

private:
    const IDLCProvider& _downloads;
};

class IsNetworkAvailableRequirement : public IRequirement {
public:
    explicit IsNetworkAvailableRequirement(const INetworkProvider& network) : _network(network) {}
    RequirementResult evaluate() const override { return continueIf(_network.isNetworkAvailable()); }

private:
    const INetworkProvider& _network;
};

}  // namespace game

#pragma once
#include "runtime/core/Object.h"
#include "services/gs/state/Persistence.h"

namespace game {

// What this device remembers about the story page.
class NarrativePersistence : public rt::Object, private Persistable {
public:
    static constexpr std::string_view NORMAL = "normal", SEASONAL = "seasonal";

    const std::string& lastSeasonOpened() const { return _lastSeasonOpened; }
    const std::string& lastSeasonalSeasonIntro() const { return _lastSeasonalSeasonIntro; }  // season prefix
    void setNewLastSeasonalIntro(std::string_view prefix);

private:
    void build() override;
    std::string_view defaultKey() const override {
        return "com.fernlight.match.narrative.NarrativePersistence";
    }
    void recover(std::string_view key, int storedVersion, const rt::Value& blob) override;
    rt::Value persist(std::string_view key) override;

    std::string _lastSeasonOpened{NORMAL}, _lastSeasonalSeasonIntro;
    PersistenceHandle _handle;
};

}  // namespace game

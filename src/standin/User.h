/*
 * Offers the player's profile as typed getters and setters over the state in GS. Nearly every
 * method names a path and goes through read or write, so no copy here can go stale. The episode
 * count is the exception: it lives in this object and must be set by the caller.
 */
#pragma once
#include "data/Value.h"
#include "runtime/core/Object.h"

namespace game {

// The player's profile: a few readings of the saved state.
class User : public rt::Object {
public:
    static constexpr rt::Name NAME = "User";

    void setup() {}

    // A missing entry reads as 1, so a new player starts at level 1 and not 0.
    int unlockedLevelId() const { return read({"maxLevel"}).toInt(1); }
    int currentLevelId() const { return read({"currentLevel"}).toInt(1); }
    int currentMapLevel() const { return read({"currentMapLevel"}).toInt(1); }
    int tutorialLevelCompleted() const { return read({"tutorialLevelCompleted"}).toInt(); }
    // Levels are keyed by their number as text: level 12 is read from levels, "12", score. An
    // unplayed level gives 0.
    int getLevelScore(int level) const { return read({"levels", std::to_string(level), "score"}).toInt(); }
    int totalStars() const;
    bool isUserAtEOC() const;
    void setCurrentLevelId(int level) { write({"currentLevel"}, level); }
    void setCurrentMapLevel(int level) { write({"currentMapLevel"}, level); }

    int currentMaxEpisode() const { return _maxEpisode; }
    // Takes a count of episodes, not of levels; User.cpp multiplies it by the levels per world.
    void setMaxLevel(int episodes) { _maxEpisode = episodes; }

    int getCurrencyBalance(std::string_view type) const { return read({"wallet", type, "soft"}).toInt(); }
    // Refers into the saved state, so copy it if it has to outlast the next write.
    const rt::Value& pregameBoosters() const { return read({"pregameBoosters"}); }
    const rt::Value& gameBoosters() const { return read({"gameBoosters"}); }
    std::int64_t lastPurchaseTimestamp() const { return read({"lastPurchaseTimestamp"}).toInt64(); }

    // `member` may be a path with dots.
    rt::Value getFeatureData(std::string_view feature, std::string_view member) const;
    void setFeatureData(std::string_view feature, std::string_view member, rt::Value);
    // Stores the whole progress under its own id and replaces what was there; nothing is merged.
    void setEventProgress(const rt::Value& progress) { write({"events", progress["id"].toString()}, progress); }

    bool getVignetteWatched(std::string_view key) const { return read({"vignettes", key}).toBool(); }
    void setVignetteWatched(std::string_view key) { write({"vignettes", key}, true); }
    // Kept in a branch of its own, so it does not make getVignetteWatched true.
    void setVignetteMirrorDLCWatched(std::string_view key) { write({"vignettesMirror", key}, true); }

    bool privacyPolicyAccepted() const { return read({"privacyPolicyAccepted"}).toBool(); }
    void acceptPrivacyPolicy() { write({"privacyPolicyAccepted"}, true); }
    bool connectedToFB() const { return read({"connectedToFB"}).toBool(); }
    void setConnectedToFB(bool connected) { write({"connectedToFB"}, connected); }
    void processFBIncentive();

private:
    // Static, because the state belongs to GS and not to this object.
    static const rt::Value& read(rt::Value::Keys);
    static void write(rt::Value::Keys, rt::Value);

    // Not saved, so it is 0 again after a restart; until it is set, isUserAtEOC compares with
    // level 0.
    int _maxEpisode = 0;
};

}  // namespace game

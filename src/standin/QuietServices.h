// Services that so far only hear from the shell, and have nothing to do about it.
#pragma once
#include "data/Value.h"
#include "runtime/core/Object.h"

#include <set>

namespace game {

// The declarations are enough here, because both types are only passed by reference.
class GameObject;
struct LevelDef;

// Calls are accepted and dropped, so callers need no check of their own.
class Helpshift : public rt::Object {
public:
    static constexpr rt::Name NAME = "Helpshift";
    void initSDK() {}
};

class HowToPlay : public rt::Object {
public:
    static constexpr rt::Name NAME = "HowToPlay";
    void closeAll() {}
};

// Going active and inactive leaves no trace here, so these calls may come in any order and number.
class NotificationsManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "NotificationsManager";
    void coreInit() {}
    void init() {}
    void onAppActivate() {}
    void onAppDeactivate() {}
};

class LocalNotificationsManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "LocalNotificationsManager";
};

class AskLocalNotificationsManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "AskLocalNotificationsManager";
    void registerPrompt() {}
};

// The settings passed to start are not kept, so init and onEntrance do not depend on it.
class AdjustManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "AdjustManager";
    void start(const rt::Value& /*settings*/) {}
    void onEntrance() {}
    void init() {}
};

class ConfigPopupManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "ConfigPopupManager";
    void init() {}
};

class PlaySessionManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "PlaySessionManager";
    void init() {}
    // Both counts are fixed at 1, not 0, and do not grow with further sessions.
    int play_days() const { return 1; }
    int play_sessions() const { return 1; }
};

class ExtraRewardManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "ExtraRewardManager";
};

class DailyBonusManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "DailyBonusManager";
    void tryRefresh() {}
};

class CollectibleManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "CollectibleManager";
    void init() {}
};

// Takes in what happens during a level but keeps none of it, so the two getters answer the same
// before and after a win.
class GenericQuestManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "GenericQuestManager";
    void onExplode(const GameObject&) {}
    void recordPrevEarnedStarsandScore() {}
    void onCompleteGame(int /*levelId*/) {}
    // An empty name stands for no icon; callers must cope with it.
    std::string getIconTexture(const rt::Value& /*quest*/) const { return {}; }
    // The default value holds no entries, so there is no quest progress to show.
    rt::Value getUpdates() const { return {}; }  // [{questType, objectType, count}] of this level
};

class PassedFriendManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "PassedFriendManager";
};

class GoogleServicesManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "GoogleServicesManager";
    void init() {}
};

class VantorIdentityManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "VantorIdentityManager";
    void startup() {}
};

// The three answers agree with each other: no level qualifies, no moves are taken away, and there
// is no stage to describe.
class EveryoneHardManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "EveryoneHardManager";
    bool canApply(const LevelDef&) const { return false; }
    // Zero keeps a subtraction harmless: a level with 20 moves still has 20.
    int getMovesToReduce(const LevelDef&) const { return 0; }
    std::optional<std::string> currentStageDescription() const { return std::nullopt; }
};

// Pearls are neither due nor counted: the reward is 0 for every level id, and a win changes
// nothing.
class NarrativeManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "NarrativeManager";
    bool shouldClaimPearls() const { return false; }
    void onLevelWin(const LevelDef&) {}
    int getPearlReward(int /*levelId*/) const { return 0; }
    bool enabled() const { return false; }
};

// The one class here with state: a scene is enabled exactly when its key is in the set.
class VignetteManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "VignetteManager";
    bool checkVignetteEnabled(const std::string& key) const { return enabledScenes.contains(key); }
    // Starts empty, so every key is refused until somebody inserts it. The match is exact, and
    // inserting a key twice has no further effect.
    std::set<std::string> enabledScenes;
};

}  // namespace game

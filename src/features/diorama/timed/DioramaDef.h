#pragma once

#include "features/diorama/DioramaTypes.h"
#include "runtime/clock/TimeSource.h"

#include <set>

namespace game {

class DioramaState;

// One diorama of the timed form. The DioramaManager keeps a copy of each, and gives it its state.
struct DioramaDef final : IDioramaDef {
    int id = 0;
    std::string type;  // DioramaTypes
    bool enabled = false;
    bool ordered = false;  // false: packs give its stickers in a random order
    rt::Milliseconds activeTime = -1, startTime = -1;
    int starPackCost = 0, mysteryPackCost = 0;
    int stickersByPack = 1, rewardsByPack = 1;  // how many rewards a star pack and a mystery pack hold
    std::string mysteryLootId = "mystery_pack";
    std::string layout, badgeImage;
    std::vector<std::string> stickers;
    rt::Ref<DioramaState> state;

    int getId() const override { return id; }
    std::vector<RewardDef> getRewards() const override;  // replaces those that the player cannot get now
    std::vector<std::string> stickersIds() const override { return stickers; }
    std::string dioramaLayout() const override { return layout.empty() ? "diorama_1" : layout; }
    bool isTimed() const { return type == DioramaTypes::TIMED; }
    rt::Milliseconds dioramaActiveTime() const { return _cheatedTime != -1 ? _cheatedTime : activeTime; }
    void startTimer();  // does nothing if it has started

    // For developers.
    void changeActiveTime(rt::Milliseconds);
    void changeStartTime(rt::Milliseconds time) { startTime = time; }
    void resetActiveTime() { changeActiveTime(-1); }

    void afterRead(const rt::Value& record);
    static const rt::FieldList& fields();

    rt::Milliseconds _cheatedTime = -1;
    Rewards _rewards;
};

struct DioramaConfigVO {
    int ftueLevel = 1;
    std::vector<DioramaDef> dioramas;

    static Config<DioramaConfigVO> get();
    static const rt::FieldList& fields();
};

// Tells whether a diorama is over. A diorama of the type "progression" is over once it has all its stickers,
// a timed one only when its time is up. Sends "dioramaCompleted" and "dioramaTimeUp" with the diorama's id.
class DioramaState : public rt::Object {
public:
    static constexpr std::string_view DIORAMA_STATE_INCOMPLETE = "incomplete",
                                      DIORAMA_STATE_COMPLETE = "completed";
    static constexpr std::string_view DIORAMA_STATE_TIME_UP_COMPLETE = "timeUpComplete";
    static constexpr std::string_view DIORAMA_STATE_TIME_UP_INCOMPLETE = "timeUpIncomplete";

    explicit DioramaState(const DioramaDef& def) : _def(def) {}

    void init();
    std::string_view currentState() const { return _currentState; }
    bool endedWithAllStickers() const {
        return _currentState == DIORAMA_STATE_COMPLETE || _currentState == DIORAMA_STATE_TIME_UP_COMPLETE;
    }
    bool hasAllStickers() const;
    rt::Milliseconds timeLeft() const;
    void checkForUnlockedStickers(const rt::Value& stickersUnlocked);
    void clearTimer() { _timer.end(); }

    // For developers.
    void resetState();
    void resetDioramaState();

private:
    void build() override;
    void startCountdown();
    void checkStickers() { checkForUnlockedStickers(DioramaRecord::get(DioramaRecord::STICKERS)); }
    void checkState();
    void changeState(std::string_view);
    void onTimerUpdate();
    void onStickerPlaced(const std::string& stickerId);

    const DioramaDef& _def;
    std::string _currentState{DIORAMA_STATE_INCOMPLETE};
    std::set<std::string> _unlockedStickers;
    rt::Scope _timer{*this};
};

}  // namespace game

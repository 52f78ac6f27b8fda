#include "features/diorama/timed/DioramaDef.h"

#include "runtime/clock/TimeSource.h"
#include "services/Singleton.h"
#include "services/bus/DioramaNotifications.h"
#include "services/config/ConfigsNames.h"

#include <algorithm>

namespace game {
namespace {

using namespace DioramaRecord;
using namespace NotificationType;
using rt::Value;

}  // namespace

const rt::FieldList& DioramaDef::fields() {
    using D = DioramaDef;
    static const rt::FieldList list{{"id", &D::id},
                                    {"type", &D::type},
                                    {"enabled", &D::enabled},
                                    {"ordered", &D::ordered},
                                    {"activeTime", &D::activeTime},
                                    {"startTime", &D::startTime},
                                    {"starPackCost", &D::starPackCost},
                                    {"mysteryPackCost", &D::mysteryPackCost},
                                    {"stickersByPack", &D::stickersByPack},
                                    {"rewardsByPack", &D::rewardsByPack},
                                    {"mysteryLootId", &D::mysteryLootId},
                                    {"layout", &D::layout},
                                    {"badgeImage", &D::badgeImage}};
    return list;
}

void DioramaDef::afterRead(const Value& record) {
    for (const Value& sticker : record["stickers"].elements()) stickers.push_back(sticker.toString());
    for (const auto& [key, sticker] : record["stickers"].members()) stickers.push_back(sticker.toString());
    for (const Value& reward : record["rewards"].elements())
        if (!reward["name"].text().empty()) _rewards.push_back(parseGSReward(reward));
}

std::vector<RewardDef> DioramaDef::getRewards() const {
    return Singleton::rewardGeneralSystem().validateRewardFromRewards(_rewards, Rewarder::SRC_DIORAMA);
}

void DioramaDef::startTimer() {
    if (startTime > -1) return;
    startTime = rt::now();
    set(DIORAMAS, get(DIORAMAS).set({std::to_string(id), "startTime"}, startTime));
    state->init();
}

void DioramaDef::changeActiveTime(rt::Milliseconds time) {
    startTime = rt::now();
    _cheatedTime = time;
}

Config<DioramaConfigVO> DioramaConfigVO::get() {
    return BootstrapConfig::getConfig<DioramaConfigVO>(ConfigsNames::DIORAMA_CONFIG);
}

const rt::FieldList& DioramaConfigVO::fields() {
    static const rt::FieldList list{{"ftueLevel", &DioramaConfigVO::ftueLevel},
                                    {"dioramas", &DioramaConfigVO::dioramas}};
    return list;
}

void DioramaState::build() {
    on(bus(), DIORAMA_UNLOCK_STICKER, [this](const std::string& id) { onStickerPlaced(id); });
    on(bus(), DIORAMA_STICKER_RESET, [this](const std::string& id) {
        std::erase_if(_unlockedStickers,
                      [&id](const std::string& owned) { return id.empty() || id == owned; });
    });
}

void DioramaState::init() {
    startCountdown();
    _unlockedStickers.clear();
    checkStickers();
    checkState();
}

void DioramaState::startCountdown() {
    clearTimer();
    if (_def.enabled && _def.isTimed() && _def.startTime > -1) _timer.every(1, [this] { onTimerUpdate(); });
}

rt::Milliseconds DioramaState::timeLeft() const {
    return _def.startTime + _def.dioramaActiveTime() - rt::now();
}

void DioramaState::checkForUnlockedStickers(const Value& stickersUnlocked) {
    for (const std::string& sticker : _def.stickers)
        if (stickersUnlocked.has(sticker)) _unlockedStickers.insert(sticker);
}

bool DioramaState::hasAllStickers() const {
    return !_def.stickers.empty() && std::ranges::all_of(_def.stickers, [this](const std::string& id) {
        return _unlockedStickers.contains(id);
    });
}

void DioramaState::checkState() {
    const Value dioramas = get(DIORAMAS);
    const Value& entry = dioramas[std::to_string(_def.id)];
    _currentState = entry["state"].toString(DIORAMA_STATE_INCOMPLETE);
    if (!dioramas.isObject() || endedWithAllStickers()) return;
    changeState(entry["claimedAt"].toInt64() != 0 ? DIORAMA_STATE_COMPLETE : DIORAMA_STATE_INCOMPLETE);
}

void DioramaState::changeState(std::string_view newState) {
    if (DioramaProgressionSettings::get().enabled) return;
    set(DIORAMAS, get(DIORAMAS).set({std::to_string(_def.id), "state"}, newState));
    _currentState = newState;
}

void DioramaState::onTimerUpdate() {
    if (timeLeft() > 0) {
        if (_currentState != DIORAMA_STATE_INCOMPLETE) changeState(DIORAMA_STATE_INCOMPLETE);
        return;
    }
    clearTimer();
    changeState(hasAllStickers() ? DIORAMA_STATE_TIME_UP_COMPLETE : DIORAMA_STATE_TIME_UP_INCOMPLETE);
    bus().send(DIORAMA_TIME_UP, _def.id);
}

void DioramaState::onStickerPlaced(const std::string& stickerId) {
    if (std::ranges::count(_def.stickers, stickerId)) _unlockedStickers.insert(stickerId);
    if (_def.type != DioramaTypes::PROGRESSION || !hasAllStickers() ||
        _currentState == DIORAMA_STATE_COMPLETE)
        return;
    changeState(DIORAMA_STATE_COMPLETE);
    bus().send(DIORAMA_COMPLETED, _def.id);
}

void DioramaState::resetState() {
    changeState(DIORAMA_STATE_INCOMPLETE);
    init();
}

void DioramaState::resetDioramaState() {
    changeState(DIORAMA_STATE_INCOMPLETE);
    startCountdown();
}

}  // namespace game

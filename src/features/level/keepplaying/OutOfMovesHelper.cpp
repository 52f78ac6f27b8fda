#include "features/level/keepplaying/OutOfMovesHelper.h"

#include "board/session/GameController.h"
#include "features/promotions/adverts/AdvertisementConfig.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "features/store/StoreManager.h"
#include "services/bus/NotificationRecords.h"
#include "services/config/BootstrapConfig.h"
#include "services/gs/GS.h"
#include "services/player/RoundRecord.h"
#include "services/player/SavedMembers.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "services/texts/TimeFormat.h"

namespace game {
namespace {

// For each level, the times at which a video was watched
const DeviceMoments VIDEOS{"com.fernlight.match.ui.popup.OutOfMovesHelper", {{"*.*", When::Done}}};
const DeviceMoments EARLY_VIDEOS{"com.fernlight.match.ui.popup.PreFailAdHelper", {{"*.*", When::Done}}};

rt::Value ofTheZone(std::string_view property) {
    return Singleton::adVideoManager().getAdPropertyConfig(OutOfMovesHelper::ZONE, property);
}

}  // namespace

OutOfMovesHelper& IronSourceManager::adHelper() {
    return Singleton::service<OutOfMovesHelper>();
}

PreFailAdHelper& IronSourceManager::adHelper_OOM() {
    return Singleton::service<PreFailAdHelper>();
}

void OutOfMovesHelper::build() {
    Object::build();
    _handle = Singleton::gs().persistence().registerObject(*this);
}

int OutOfMovesHelper::movesForAVideo() {
    return ofTheZone("dte_oom_ads_moves").toInt();
}

rt::Value OutOfMovesHelper::rule(std::string_view property) const {
    return ofTheZone(property);
}

// ---- whether to offer a video ----

bool OutOfMovesHelper::setupAdOpportunityIfAvailableDTEHelper(BaseUIBuilderPopup* popup) {
    _popup = popup;
    return Singleton::adVideoManager().setUpAdOpportunity(ZONE) && ruleHolds() && hasRoomUnderCap();
}

bool OutOfMovesHelper::ruleHolds() const {
    GameController& game = Singleton::gameController();
    if (!game.objectiveManager()) return false;
    switch (rule("opportunityMethod").toInt()) {
    case ByFailures:
        return Singleton::user().getLevelValue("statsFails", game.board().level().numericId) >=
               rule("numberOfAttemptsBeforeAvailable").toInt();
    case ByProgress:
        return game.objectiveManager()->calculateGoalsRemainingRatio() >=
               1 - rule("goalsRemainingRatioForOpportunity2").toDouble(NAN);
    default: return false;
    }
}

bool OutOfMovesHelper::hasRoomUnderCap() {
    timeStampUpdate();
    return impressionsOfThisLevel() < ofTheZone("impressionsPerLevel").toInt();
}

void OutOfMovesHelper::timeStampUpdate() {
    const double oldest = double(TimeFormat::timestamp()) - ofTheZone("timeCap").toDouble(NAN) * 3600;
    for (auto& [level, moments] : _OOMImpressionTimestamps)
        std::erase_if(moments, [oldest](std::int64_t moment) { return double(moment) < oldest; });
    _handle.persist();
}

int OutOfMovesHelper::impressionsOfThisLevel() const {
    const auto found = _OOMImpressionTimestamps.find(RoundRecord::current().level);
    return found == _OOMImpressionTimestamps.end() ? 0 : int(found->second.size());
}

void OutOfMovesHelper::determineRewardsForAd() {
    auto* label = _popup ? _popup.get()->find<rt::TextField>("_adButtonTF") : nullptr;
    if (!label || !hasLabel()) return;
    const StoreManager& store = Singleton::storeManager();
    std::optional<AbstractStoreObject> item;
    if (rule("opportunityMethod").toInt() == ByFailures) {
        const int tier = impressionsOfThisLevel() + rule("numberOfAttemptsBeforeAvailable").toInt();
        item = store.getStoreItem(StoreManager::POSTGAME_BOOSTER,
                                  "keep_playing_ad_tier_" + std::to_string(tier));
    }
    if (!item) item = store.getStoreItem(StoreManager::POSTGAME_BOOSTER, rule("defaultReward").toString());
    if (item)
        label->setText(Singleton::textManager().getText("free", " +" + item->rewards["moves"].toString()));
}

// ---- the video ----

void OutOfMovesHelper::onVideo() {
    Singleton::adVideoManager().playVideo(guarded([this] { onVideoPaid(); }), ZONE, "moves",
                                          movesForAVideo());
}

void OutOfMovesHelper::onVideoPaid() {
    closePopup();
    giveMoves();
    MatchManager& match = Singleton::gameController().matchManager();
    match.setNumFails(std::max(match.numFails() - 1, 0));
    recordImpression();
}

void OutOfMovesHelper::closePopup() {
    _popup.with([](BaseUIBuilderPopup& popup) { popup.closePopUp(); });
}

void OutOfMovesHelper::giveMoves() {
    bus().send(NotificationType::KEEP_PLAYING, {.extraMoves = movesForAVideo()});
}

void OutOfMovesHelper::recordImpression() {
    _OOMImpressionTimestamps[RoundRecord::current().level].push_back(TimeFormat::timestamp());
    _handle.persist();
}

void OutOfMovesHelper::recover(std::string_view, int, const rt::Value& blob) {
    for (const auto& [level, moments] : blob.members())
        for (const rt::Value& moment : moments.elements())
            _OOMImpressionTimestamps[rt::Value(level).toInt()].push_back(moment.toInt64());
}

rt::Value PreFailAdHelper::rule(std::string_view property) const {
    return AdsConfigVO::get()->getAdvertisementProperty(ZONE, property);
}

void PreFailAdHelper::onVideoPaid() {
    giveMoves();
    recordImpression();
    closePopup();
}

}  // namespace game

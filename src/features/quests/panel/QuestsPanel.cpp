#include "features/quests/panel/QuestsPanel.h"

#include "features/collections/CollectionsConfigVO.h"
#include "features/heist/HeistManager.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "features/quests/GenericQuestManager.h"
#include "features/quests/panel/QuestLevels.h"
#include "features/quests/panel/QuestRow.h"
#include "features/store/PurchaseFlowManager.h"
#include "features/tutorial/TutorialManager.h"
#include "runtime/clock/TimeSource.h"
#include "services/analytics/LoggingManager.h"
#include "services/bus/QuestNotifications.h"
#include "services/bus/StartGameDef.h"
#include "services/bus/StoreNotifications.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "services/texts/TimeFormat.h"
#include "services/worlds/UserUtil.h"
#include "ui/developer/Shortcuts.h"
#include "ui/popups/GenericPopup.h"

#include <algorithm>

namespace game {
namespace {

using namespace NotificationType;

constexpr rt::Logger VIDEO_LOG = rt::getLogger("adops.video"), AUDIT_LOG = rt::getLogger("audit.iap");
constexpr const char* ROW_NAMES[] = {"easy_quest", "medium_quest", "hard_quest"};  // for the tutorial
constexpr rt::Milliseconds HOUR = 3'600'000;

void trace(std::source_location where = std::source_location::current()) {
    Singleton::loggingManager().logInKibana("quests", where);
}

const char* layoutName() {
    return Singleton::adVideoManager().setUpAdOpportunity(QuestLog::EXTENSION_ZONE) ? "quest_panel_ad"
                                                                                    : "quest_panel";
}

}  // namespace

QuestsPanel::QuestsPanel()
    : UIBuilderUIElement(NAME, layoutName(), Scaling::ToParent), _log(Singleton::questManager().questLog()),
      _extension(Singleton::questManager().getNewExtensionStoreObject()) {}

void QuestsPanel::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("quest1", _places[0]);
    b.need("quest2", _places[1]);
    b.need("quest3", _places[2]);
    b.need("host", _host);
    b.need("buyMoreTimer", _buyMoreTimer);
    b.need("purchaseBtn", _purchaseBtn);
    b.need("cancelBtn", _cancelBtn);
    b.need("extendCostTF", _extendCostTF);
    b.need("timeExtensionTF", _timeExtensionTF);
    b.need("timeLeftTF", _timeLeftTF);
    b.maybe("watchVideoBtn", _watchVideoBtn);
    b.maybe("adButtonTF", _adButtonTF);
}

void QuestsPanel::build() {
    trace();
    UIBuilderUIElement::build();
    setName(NAME.text());
    for (rt::DisplayObject* place : _places) place->setTouchable(false);
    seeToASet();
    showRows();
    setUpOffer();

    every(1, [this] { onTick(); });
    once(*this, rt::ADDED_TO_STAGE, [this] { onTick(); });
    on(*this, QuestRow::LINKED_LEVEL, [this](const rt::Ref<Quest>& quest) { onPlay(*quest); });
    Shortcuts::add(scope(), "^f", [this] {
        for (const rt::Ref<Quest>& quest : _log.activeQuests) quest->forceComplete();
        Singleton::user().updateQuests();
        onVisible();
    });
    trace();
}

void QuestsPanel::onVisible() {
    for (QuestRow* row : _rows)
        if (row) row->refresh();
}

// ---- the set ----

void QuestsPanel::seeToASet() {
    const bool isWhole = _log.activeQuests.size() == QuestLog::QUESTS_IN_A_SET;
    if (isWhole && !_log.isFinished() && _log.questsExpirationTime().value_or(-1) >= 0) return;
    // If a quest was removed from the game, its set ends early, and prizes not claimed yet are paid.
    if (Singleton::questManager().hasUnclaimedQuest()) return Singleton::questManager().resetAllQuests();
    _log.fillActiveQuests();
    _log.startQuestTimer();
    _log.updateQuestPerDay();
}

void QuestsPanel::showRows() {
    for (std::size_t i = 0; i < _rows.size(); ++i) {
        QuestRow*& row = _rows[i];
        if (row) row->setVisible(i < _log.activeQuests.size());
        if (i >= _log.activeQuests.size()) continue;
        if (row) {
            row->init(_log.activeQuests[i]);
            continue;
        }
        rt::Container& holder = *_places[i]->parent();
        row = &holder.addChildAt(
            rt::make<QuestRow>(_log.activeQuests[i], guarded([this] { onQuestClaimed(); })),
            holder.indexOf(*_places[i]));
        row->setPosition(_places[i]->bounds().origin());
        row->setName(ROW_NAMES[i]);
    }
}

rt::Milliseconds QuestsPanel::timeLeft() const {
    return _log.questsExpirationTime().value_or(0) - rt::now();
}

// Popups with the prizes of a past set would cover the target of a tutorial, so they wait until it ends.
void QuestsPanel::onTick() {
    if (timeLeft() <= 0 && !Singleton::tutorialManager().started()) reset();
    offerTimeOnceItIsLate();
    if (_watchVideoBtn) _watchVideoBtn->setEnabled(timeLeft() < _log.getQuestTimerExtensionFromAd());
    _timeLeftTF->setText(TimeFormat::formatTimeAdaptive(std::max(0.0, double(timeLeft()) / 1000)));
}

void QuestsPanel::reset() {
    showOffer(false);
    Singleton::questManager().resetAllQuests();
    showRows();
}

void QuestsPanel::onQuestClaimed() {
    trace();
    if (!_log.isFinished()) return;
    showOffer(false);
    _log.leaveTimeForASet();
    _log.fillActiveQuests();
    if (!CollectionsConfigVO::get()->questV2) _log.startQuestTimer();
    _log.updateQuestPerDay();
    showRows();
}

void QuestsPanel::onPlay(Quest& quest) {
    trace();
    if (quest.definition().quest_type == RequirementType::QST_TYPE_HEIST &&
        Singleton::heistManager().isHeistActive()) {
        bus().send(BOTTOM_HUD_POPUP_CLOSE);
        return Singleton::heistManager().showEntrance();
    }
    const std::optional<int> level = QuestLevels::choose(quest);
    bus().send(BOTTOM_HUD_POPUP_CLOSE);
    if (!level)
        return rt::make<GenericPopup>(localized("uhoh_title"), localized("no_valid_quests"))->displayPopUp();

    UserUtil::standBefore(*level);
    if (quest.eoc()) quest.requirement()->levelId = *level;
    bus().send(REQUEST_START_GAME);
}

// ---- more time ----

void QuestsPanel::setUpOffer() {
    TextManager& texts = Singleton::textManager();
    _extendCostTF->setText(std::to_string(_extension.price()));
    _timeExtensionTF->setText(texts.getText("quest_expired_cta", _log.getQuestTimerExtension() / HOUR));
    tap(_purchaseBtn, [this] { onPurchase(); });
    tap(_cancelBtn, [this] { reset(); });
    if (_watchVideoBtn && _adButtonTF) {
        _adButtonTF->setText(
            texts.getText("quest_time_extension", _log.getQuestTimerExtensionFromAd() / HOUR));
        tap(_watchVideoBtn, [this] { onVideo(); });
    }
    showOffer(false);
    offerTimeOnceItIsLate();
}

void QuestsPanel::offerTimeOnceItIsLate() {
    const bool isWorthIt = _log.getQuestTimerExtension() - timeLeft() >= HOUR;
    if (!std::exchange(_isLate, isWorthIt) && isWorthIt)
        showOffer(timeLeft() > 0 && !std::ranges::all_of(_log.activeQuests, &Quest::isComplete));
}

void QuestsPanel::showOffer(bool shown) {
    _buyMoreTimer->setVisible(shown);
    _host->setVisible(!shown);
}

void QuestsPanel::onPurchase() {
    if (Singleton::user().getCurrencyBalance("coins") > _extension.price()) {
        if (_extension.buy()) onExtended();
        return;
    }
    bus().send(BOTTOM_HUD_POPUP_CLOSE);
    Singleton::purchaseFlowManager().buy(_extension);
}

void QuestsPanel::onVideo() {
    VIDEO_LOG.debug("Video Requested: AdColony Video request");
    _video.end();
    _video.once(bus(), REWARD_VIDEO_FAIL, [this](const rt::Value& error) { onVideoFailed(error); });
    Singleton::adVideoManager().playVideo(
        [extended = guarded([this] { onExtended(); })]() mutable {
            VIDEO_LOG.debug("Video Success: Video played sucessfully");
            AUDIT_LOG.info("Video bonus awarded");
            Singleton::questManager().questLog().extendExpirationAds();
            extended();
        },
        QuestLog::EXTENSION_ZONE, "", 1);
}

void QuestsPanel::onVideoFailed(const rt::Value& error) {
    const std::string code = error["code"].toString(), message = error["message"].toString();
    AUDIT_LOG.info("AdColony bonus error: %s %s", code.c_str(), message.c_str());
    VIDEO_LOG.error("Video Failure: AdColony Video Failure %s %s", code.c_str(), message.c_str());
    rt::make<GenericPopup>(localized("view_vid_failure_title"), localized("view_video_failure_1"))
        ->displayPopUp();
}

void QuestsPanel::onExtended() {
    _video.end();
    showOffer(false);
    onVisible();
}

}  // namespace game

#include "features/quests/panel/QuestRow.h"

#include "board/definitions/ColorConfig.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "features/quests/QuestGenerations.h"
#include "features/rewards/RewardElement.h"
#include "features/rewards/RewardPopup.h"
#include "features/rewards/RewardPopupClasses.h"
#include "features/tutorial/TutorialManager.h"
#include "services/bus/QuestNotifications.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "ui/popups/FLPopUpManager.h"

#include <algorithm>
#include <ranges>

namespace game {
namespace {

using namespace NotificationType;
using namespace QuestDifficulty;

constexpr float CLAIMED_ALPHA = 0.5f;
constexpr float TAG_ICON_SIZE = 64;
constexpr float NARROWEST_FILL = 32;  // its round ends need room

bool hasItsOwnPopup(const RewardDef& reward) {
    return reward.type == Rewarder::REWARD_AVATAR || reward.type == Rewarder::REWARD_COMPONENT;
}

}  // namespace

void QuestRow::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("container", _container);
    b.need("readyGround", _readyGround);
    b.need("progressBG", _progressBG);
    b.need("progressFill", _progressFill);
    b.need("progressTF", _progressTF);
    b.need("descriptionTF", _descriptionTF);
    b.need("icon", _icon);
    b.need("tagEasy", _tagEasy);
    b.need("tagMedium", _tagMedium);
    b.need("tagHard", _tagHard);
    b.need("tagEpic", _tagEpic);
    b.need("rewardAmount", _rewardAmount);
    b.need("goBtn", _goBtn);
    b.need("buttonText", _buttonText);
    b.need("claimBtn", _claimBtn);
    b.need("checkImg", _checkImg);
    b.need("claimedTF", _claimedTF);
    b.need("expiredOverlay", _expiredOverlay);
}

void QuestRow::build() {
    UIBuilderUIElement::build();
    _icon->setVisible(false);
    _expiredOverlay->setTouchable(false);
    tap(_goBtn, [this] { asksForVideo() ? onWatchButton() : onGoButton(); });
    tap(_claimBtn, [this] { onClaim(); });
    on(bus(), REFRESH_QUESTS, [this] { refresh(); });
    init(_quest);
}

void QuestRow::init(rt::Ref<Quest> quest) {
    _quest = std::move(quest);
    _quest->rollForReward();
    showIcon();
    refresh();
}

// ---- what the row shows ----

void QuestRow::refresh() {
    const bool isComplete = _quest->isComplete(), isClaimable = _quest->isClaimable();
    const bool isClaimed = isComplete && !isClaimable;
    const bool hasExpired = !isComplete && Singleton::questManager().questLog().isLogExpired();

    _container->setAlpha(isClaimed ? CLAIMED_ALPHA : 1);
    _readyGround->setVisible(isClaimable);
    _claimBtn->setVisible(isClaimable);
    _checkImg->setVisible(isClaimed);
    _claimedTF->setVisible(isClaimed);
    _expiredOverlay->setVisible(hasExpired);
    _goBtn->setVisible(!isComplete && !hasExpired);
    _buttonText->setText(localized(asksForVideo() ? "button_watch" : "play_button_label"));
    _descriptionTF->setText(isClaimable ? localized("quest_you_got_reward") : description());
    showProgress();
    showTag();
}

std::string QuestRow::description() const {
    const QuestVO& def = _quest->definition();
    std::string subject;
    if (std::ranges::count(ColorConfig::MATCH_COLORS, colorNamed(def.target)))
        subject = localized("drink_" + def.target);
    else if (def.episode_num != -1)
        subject = localized(std::string("episode_").append(std::to_string(def.episode_num)));
    return Singleton::textManager().getText(def.description, def.quantity, subject);
}

void QuestRow::showProgress() {
    const auto share = float(_quest->simpleProgressPercent());
    _progressTF->setText(_quest->simpleProgressText());
    _progressFill->setVisible(share > 0);
    _progressFill->setWidth(std::max(_progressBG->width() * share, NARROWEST_FILL));
}

void QuestRow::showTag() {
    const Rewards rewards =
        Singleton::rewardGeneralSystem().validateRewardFromRewards(_quest->rewards(), Rewarder::SRC_QUEST);
    const std::string& difficulty = _quest->difficulty();
    rt::Container* tag = difficulty == DIFF_EASY   ? _tagEasy
                         : difficulty == DIFF_MED  ? _tagMedium
                         : difficulty == DIFF_HARD ? _tagHard
                                                   : nullptr;
    if (_quest->claimed || rewards.empty()) tag = nullptr;
    for (rt::Container* each : {_tagEasy, _tagMedium, _tagHard, _tagEpic}) each->setVisible(each == tag);
    _rewardAmount->setVisible(tag != nullptr);
    if (!tag) return;

    const RewardDef shown =
        rewards.size() > 1 ? RewardDef{.asset = "reward_chest_1", .amount = 1} : rewards.front();
    auto& picture = part<rt::Image>(*tag, "Icon");
    picture.setBox({TAG_ICON_SIZE, TAG_ICON_SIZE});
    picture.alignPivot();
    // Shows a single coin, because a heap of coins would be tiny.
    RewardElement::showIcon(picture, shown.name == "coins" ? "coin" : shown.asset);
    _rewardAmount->setText(shown.isTimed() ? shown.fixedAmount() : amountText(shown));
}

void QuestRow::showIcon() {
    if (_iconImage) _iconImage->removeFromParent();
    const auto image = rt::make<rt::Image>(texture(GenericQuestManager::getIconTexture(*_quest)));
    image->alignPivot();
    image->setScale(_icon->width() / std::max(image->width(), image->height()));
    image->setPosition(_icon->bounds().center());
    rt::Container& holder = *_icon->parent();
    _iconImage = &holder.addChildAt(image, holder.indexOf(*_icon));
}

bool QuestRow::asksForVideo() const {
    return _quest->definition().quest_type == RequirementType::QST_TYPE_AD;
}

// ---- the row's buttons ----

void QuestRow::onGoButton() {
    bubble(LINKED_LEVEL, _quest);
}

// A video counts even if the panel was closed meanwhile.
void QuestRow::onWatchButton() {
    IronSourceManager& ads = Singleton::adVideoManager();
    ads.setUpAdOpportunity(QuestManagerV2::VIDEO_ZONE);
    ads.playVideo(
        [quest = rt::Weak<Quest>(_quest)] {
            User& user = Singleton::user();
            Singleton::questManager().onCompleteGame(user.unlockedLevelId(),
                                                     GenericQuestManager::AdWatched::Yes);
            if (quest) quest.lock()->forceComplete();
            user.updateQuests();
            bus().send(REFRESH_QUESTS);
        },
        QuestManagerV2::VIDEO_ZONE, "", 1);
}

void QuestRow::onClaim() {
    if (!_quest->isClaimable()) return;
    FLPopUpManager::clearQueue();
    showGranted(Singleton::questManager().claimQuest(*_quest));
    trackClick("quest_claimed");
    refresh();
    playLayoutTweens("onClaimed");
    if (_onClaimCB) _onClaimCB();
    if (Singleton::tutorialManager().started()) bus().send(QUEST_CLAIMED);
    bus().send(QUEST_CLAIMED_TRIGGER);
}

void QuestRow::showGranted(const Rewards& granted) const {
    const std::string extraLootId =
        Singleton::questManager().lootConfigDefinition()->get(_quest->lootTableId()).extraid;
    const std::vector<Rewards> prizes = byPrize(granted);
    const auto isSpecial = [](const Rewards& prize) {
        return prize.size() > 1 || hasItsOwnPopup(prize.front());
    };
    for (const Rewards& prize : prizes | std::views::reverse | std::views::filter(isSpecial))
        if (const auto popup = makeRewardPopup(prize)) popup->insertFirstInQueue();
    for (const Rewards& prize : prizes | std::views::reverse)
        if (!isSpecial(prize))
            rt::make<RewardPopup>(prize.front(), RewardPopup::Options{.extraLootId = extraLootId})
                ->insertFirstInQueue();
}

}  // namespace game

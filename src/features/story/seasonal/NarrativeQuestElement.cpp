#include "features/story/seasonal/NarrativeQuestElement.h"

#include "features/rewards/RewardDef.h"
#include "features/story/Narrative.h"
#include "features/story/seasonal/NarrativeQuestManager.h"
#include "features/story/seasonal/NarrativeRefreshConfirmPopup.h"
#include "services/player/ServerTimeManager.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "ui/time/TextFieldTimerUtil.h"

namespace game {
namespace {

using Card = NarrativeQuestElement;

constexpr double FILL_SECONDS = 1, TURN_SECONDS = 0.5;

NarrativeQuestManager& quests() {
    return Singleton::seasonalNarrativeManager().questManager();
}

rt::Color colorOf(std::string_view difficulty) {
    if (difficulty == Card::EASY) return Card::GREEN;
    if (difficulty == Card::MEDIUM) return Card::YELLOW;
    return difficulty == Card::HARD ? Card::RED : Card::GRAY;
}

}  // namespace

void NarrativeQuestElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("quest", _quest);
    b.need("percent", _percent);
    b.need("bar", _bar);
    b.need("rewards", _rewards);
    b.need("tokenReward", _tokenReward);
    b.need("tokenAmount", _tokenAmount);
    b.need("timerContainer", _timerContainer);
    b.need("timerText", _timerText);
    b.need("claimButton", _claimButton);
    b.need("skipButton", _skipButton);
    b.need("refreshButton", _refreshButton);
    b.need("devClaim", _devClaim);
    for (auto part = _tinted.begin(); const char* name : {"gradientTinteable", "topGlowTinteable",
                                                          "bottomGlowTinteable", "containerTinteable"})
        b.need(name, *part++);
}

void NarrativeQuestElement::build() {
    UIBuilderUIElement::build();
    setName("quest" + _difficulty);
    tap(_claimButton, [this] { claim(); });
    tap(_refreshButton, [this] {
        offerReplacement(quests().getQuestVO(_difficulty)->reset_quest_cost,
                         localized("narrative_shuffle_quest"));
    });
    tap(_skipButton, [this] {
        const int price = quests().getQuestVO(_difficulty)->skip_time_cost;
        offerReplacement(price, Singleton::textManager().getText("skip_time", price),
                         rt::now() + quests().getTimeLeft(_difficulty));
    });
    _devClaim->setVisible(Singleton::user().devMenusEnabled());
    tap(_devClaim, [this] {
        quests().getQuest(_difficulty)->forceComplete();
        refresh();
    });
    refresh();
}

void NarrativeQuestElement::refresh() {
    _face.end();
    _countdown = nullptr;
    setTouchable(true);
    if (quests().isClaimed(_difficulty) && quests().getTimeLeft(_difficulty) <= 0)
        quests().refreshActualQuest(_difficulty);
    setVisible(quests().getQuest(_difficulty));
    if (!visible()) return;

    const bool isResting = quests().isClaimed(_difficulty);
    showFace(isResting);
    isResting ? setTimer() : showProgress();
}

void NarrativeQuestElement::showFace(bool isResting) {
    for (rt::DisplayObject* part : _tinted) part->setTint(isResting ? GRAY : colorOf(_difficulty));
    for (rt::DisplayObject* part :
         std::initializer_list<rt::DisplayObject*>{_quest, _bar->parent(), _rewards, _refreshButton})
        part->setVisible(!isResting);
    _timerContainer->setVisible(isResting);
    _skipButton->setVisible(isResting);
    _claimButton->setVisible(false);
}

void NarrativeQuestElement::showProgress() {
    const NarrativeQuestVO& definition = *quests().getQuestVO(_difficulty);
    const Quest& quest = *quests().getQuest(_difficulty);
    _quest->setText(definition.description.empty()
                        ? definition.quest_type
                        : Singleton::textManager().getText(definition.description, definition.quantity));
    _tokenAmount->setText(amountText(definition.token_reward));
    _tokenReward->setTexture(
        texture("narrative_quest_token_" + Singleton::seasonalNarrativeManager().getSeasonalSkin()),
        rt::Image::Fit::KeepSize);
    _percent->setText(quest.simpleProgressText());
    _refreshButton->setVisible(!quests().isClaimable(_difficulty));

    _bar->setScaleX(0);
    _face.tween(*_bar, FILL_SECONDS).scaleX(float(std::min(quest.simpleProgressPercent(), 1.0))).then([this] {
        if (!quests().isClaimable(_difficulty)) return;
        playSound("hm_sfx_bottle_match_03");
        playLayoutTweens("complete");
        _face.after(TURN_SECONDS, [this] { _claimButton->setVisible(true); });
    });
}

void NarrativeQuestElement::setTimer() {
    const ServerTimeManager& clock = Singleton::serverTimeManager();
    _countdown = rt::make<TextFieldTimerUtil>(clock.getTime() + quests().getTimeLeft(_difficulty), clock);
    _countdown->addTextField(*_timerText, TextFieldTimerUtil::Format::Simplified);
    _face.on(*_countdown, TextFieldTimerUtil::TIMER_COMPLETE, [this] { turnOver(); });
}

void NarrativeQuestElement::claim() {
    if (!Singleton::seasonalNarrativeManager().claimQuest(_difficulty)) return;
    playSound("hm_sfx_claim_quest_reward_uranium");
    turnOver();
}

void NarrativeQuestElement::offerReplacement(int price, std::string question,
                                             std::optional<rt::Milliseconds> endOfPause) {
    const auto replace = [difficulty = _difficulty, card = rt::Weak(this)] {
        quests().refreshActualQuest(difficulty);
        card.with([](NarrativeQuestElement& shown) { shown.turnOver(); });
    };
    rt::make<NarrativeRefreshConfirmPopup>(replace, price,
                                           NarrativeSettings::get().seasonalQuestRefreshCurrencyType,
                                           std::move(question), endOfPause)
        ->displayPopUp();
}

void NarrativeQuestElement::turnOver() {
    _face.end();
    setTouchable(false);
    playLayoutTweens("turn");
    _face.after(TURN_SECONDS, [this] { refresh(); });
}

}  // namespace game

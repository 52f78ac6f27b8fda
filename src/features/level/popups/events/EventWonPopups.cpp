#include "features/level/popups/events/EventWonPopups.h"

#include "features/events/EventManager.h"
#include "features/events/EventRewardManager.h"
#include "features/events/contests/Contests.h"
#include "features/level/popups/events/EventParts.h"
#include "features/quests/GenericQuestManager.h"
#include "features/rewards/FirstTryWinManager.h"
#include "services/SessionFlagsVO.h"
#include "services/player/User.h"
#include "services/texts/TimeFormat.h"
#include "ui/popups/PopupClasses.h"

namespace game {
namespace {

constexpr double COUNTING_SECONDS = 1.3;

template <class Popup> rt::Ref<BaseUIBuilderPopup> makeFrom(const PopupContext& context) {
    return rt::make<Popup>(LevelCompletedBasePopup::resultOf(context), context.eventId);
}

rt::Ref<BaseUIBuilderPopup> makeCollectionPopup(const PopupContext& context) {
    using Popup = CollectionEventCompletedPopup;
    return rt::make<Popup>(Popup::resultOf(context), context.eventId,
                           context.subject == Popup::IGNORE_EXIT ? Popup::Exit::Ignored
                                                                 : Popup::Exit::LeadsOn);
}

const PopupClasses::Entry ENTRIES[] = {
    {MultiImageLevelCompletePopup::NAME, makeFrom<MultiImageLevelCompletePopup>},
    {TvtLevelCompletedPopup::NAME, makeFrom<TvtLevelCompletedPopup>},
    {CurrencyKeyEventCompletedPopup::NAME, makeFrom<CurrencyKeyEventCompletedPopup>},
    {CollectionEventCompletedPopup::NAME, makeCollectionPopup}};

}  // namespace

const EventDef* EventLevelCompletedPopup::event() const {
    return Singleton::eventManager().getEvent(_eventId);
}

void EventLevelCompletedPopup::showKeys(int count) {
    for (int i = 0; i < 3; ++i) part(*_sprite, "key" + std::to_string(i)).setVisible(i < count);
}

// ---- three frames ----

MultiImageLevelCompletePopup::MultiImageLevelCompletePopup(LevelResult result, std::string eventId)
    : EventLevelCompletedPopup(std::move(result), std::move(eventId), "event_multi_image_win_popup", NAME) {
    if (event()) _layoutName = event()->layoutOf("complete", _layoutName);
}

void MultiImageLevelCompletePopup::bind(rt::Binder& b) {
    EventLevelCompletedPopup::bind(b);
    for (int number = 1; rt::Container * &frame : _frames) b.need("image" + std::to_string(number++), frame);
}

void MultiImageLevelCompletePopup::checkEvents() {
    if (event() && EventParts::isBeingWalked(*event())) {
        for (rt::Container* frame : _frames) frame->setVisible(false);
        if (event()->getPopup("complete").value_or(EventPopupDef{}).images.size() > 2) {
            rt::Container& frame = *_frames[stretchOf(*event())];
            frame.setVisible(true);
            _image = &part<rt::Image>(frame, "image");
        }
    }
    EventLevelCompletedPopup::checkEvents();
}

// ---- teams ----

TvtLevelCompletedPopup::TvtLevelCompletedPopup(LevelResult result, std::string eventId)
    : EventLevelCompletedPopup(std::move(result), std::move(eventId), "team_event_win_popup", NAME) {
    _backKey = BackKey::Closes;
    if (_eventId.empty()) _eventId = Singleton::sessionFlags().minimapCurrentFlow;
}

void TvtLevelCompletedPopup::bind(rt::Binder& b) {
    EventLevelCompletedPopup::bind(b);
    b.need("score", _points);
    b.need("image", _image);
}

void TvtLevelCompletedPopup::checkEvents() {
    EventLevelCompletedPopup::checkEvents();
    if (!event()) return;
    const bool isTooLate = event()->expired || !Singleton::eventManager().isRoundValid(*event());
    _points->setText(isTooLate ? "0" : EventParts::prizeOfTheNode(*event()));
    if (_timerText && event()->expired) _timerText->setText(TimeFormat::formatTimeAdaptive(0));
    if (const EventDef::Team* team = EventParts::playersTeam(*event()))
        _image->setTexture(texture(team->winGame), rt::Image::Fit::KeepSize);
}

// ---- keys ----

CurrencyKeyEventCompletedPopup::CurrencyKeyEventCompletedPopup(LevelResult result, std::string eventId,
                                                               std::string_view layoutName)
    : EventLevelCompletedPopup(std::move(result), std::move(eventId), layoutName, NAME) {
    const EventDef* keys = Singleton::eventManager().runningKeyEvent();
    if (_eventId.empty() && keys) _eventId = keys->id;
    if (layoutName.empty())
        _layoutName = _isHard ? "bnb_nonevent_postgame_hard_popup" : "bnb_nonevent_postgame_popup";
}

void CurrencyKeyEventCompletedPopup::bind(rt::Binder& b) {
    EventLevelCompletedPopup::bind(b);
    b.need("text_header", _text_header);
}

void CurrencyKeyEventCompletedPopup::init() {
    EventLevelCompletedPopup::init();
    _text_header->setText(titleOf(_levelDef.numericId));
    if (!addHighScores()) return showKeys(0);
    showStars();
    showKeys(Singleton::user().getKeyLevelValue(_levelDef.numericId, _eventId));
    _bottomPart->setVisible(!Singleton::firstTryWinManager().enabled());
}

// ---- a score ----

CollectionEventCompletedPopup::CollectionEventCompletedPopup(LevelResult result, std::string eventId,
                                                             Exit exit)
    : EventLevelCompletedPopup(std::move(result), std::move(eventId), "event13_winscreen_popup", NAME) {
    _ignoreExit = exit == Exit::Ignored;
}

void CollectionEventCompletedPopup::bind(rt::Binder& b) {
    EventLevelCompletedPopup::bind(b);
    b.need("keyBanner", _keyBanner);
    b.need("progress_bar", _progress_bar);
    b.maybe("collectibleIcon", _collectibleIcon);
    b.maybe("collectibleScore", _collectibleScore);
    b.maybe("collectedBar", _collectedBar);
}

void CollectionEventCompletedPopup::init() {
    EventLevelCompletedPopup::init();
    showStars();
}

void CollectionEventCompletedPopup::checkEvents() {
    EventLevelCompletedPopup::checkEvents();
    for (const auto& child : _progress_bar->children())
        if (child->name().starts_with("goal")) child->setVisible(false);
    const EventDef* keys = Singleton::eventManager().runningKeyEvent();
    _keyBanner->setVisible(keys);
    if (keys)
        showKeys(std::max(_starsWon, Singleton::user().getKeyLevelValue(_levelDef.numericId, keys->id)));
    if (!event()) return;
    if (_image && !event()->noticeImageLg.empty())
        _image->setTexture(texture(event()->noticeImageLg), rt::Image::Fit::KeepSize);
    showQuestIcon(*event());
    showProgress(*event());
}

void CollectionEventCompletedPopup::showQuestIcon(const EventDef& contest) {
    if (!_collectibleIcon || !contest.getQuest()) return;
    const rt::Rect place = _collectibleIcon->bounds();
    auto& icon = _collectibleIcon->parent()->add<rt::Image>(
        texture(GenericQuestManager::getIconTexture(*contest.getQuest())));
    icon.setScale(place.width / icon.width());
    icon.setPosition(place.origin());
    _collectibleIcon->setVisible(false);
}

void CollectionEventCompletedPopup::showProgress(const EventDef& contest) {
    const UserEventProgressVO saved = contest.progress();
    const double before = contest.fakePvp ? saved.previousPvpScore : saved.previousCollectionScore;
    const double now = contest.fakePvp ? saved.pvpScore : saved.collectionScore;
    if (_collectibleScore) {
        const auto show = [this](double score) { _collectibleScore->setText(std::to_string(int(score))); };
        show(before);
        tween(COUNTING_SECONDS).count(before, now, show).ease(rt::ease::Linear);
    }

    const std::vector<EventGoalDef>& goals = contest.getGoals();
    if (!_collectedBar || goals.empty() || goals.back().amount <= 0) return;
    const auto shareOf = [last = double(goals.back().amount)](double score) {
        return float(std::min(score / last, 1.0));
    };
    _collectedBar->setScaleX(shareOf(before));
    tween(*_collectedBar, COUNTING_SECONDS).to(rt::Property::ScaleX, shareOf(now)).ease(rt::ease::Linear);

    const Standings* standings = contest.standings();
    if (!standings || standings->positions.size() < 2) return;
    for (std::size_t i = 0; i < goals.size(); ++i) {
        auto* marker = _progress_bar->childByName<rt::Container>("goal" + std::to_string(i));
        if (!marker) break;
        part<rt::TextField>(*marker, "amount").setText(std::to_string(goals[i].amount));
        marker->setVisible(true);
        marker->setX(std::lerp(standings->positions[0], standings->positions[1], shareOf(goals[i].amount)));
    }
}

// All milestones are paid at once; their popups open one by one, even after this one has closed.
void CollectionEventCompletedPopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    EventLevelCompletedPopup::onDisplayPopUpTweenComplete(std::move(shown));
    if (!event()) return;
    if (event()->fakePvp) return Singleton::eventRewardManager().showReward(*event());
    if (event()->pvp) Singleton::eventRewardManager().showMilestones(*event());
}

}  // namespace game

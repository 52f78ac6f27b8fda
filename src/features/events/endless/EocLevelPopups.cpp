#include "features/events/endless/EocLevelPopups.h"

#include "board/session/GameController.h"
#include "features/events/EventManager.h"
#include "features/events/endless/EocFlowManager.h"
#include "features/events/endless/EocHomePopups.h"
#include "features/level/popups/before/Pregame.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/quests/GenericQuestManager.h"
#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"
#include "services/SessionFlagsVO.h"
#include "services/assets/AssetManager.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/config/ThemeManager.h"
#include "ui/ContainerButton.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

using Made = rt::Ref<BaseUIBuilderPopup>;

constexpr std::string_view PREGAME_LAYOUT = "eoc_after_party_event_pregame_popup";

template <class Popup> Made beforeALevel(const PopupContext& context) {
    return rt::make<Popup>(LevelPopup::levelOf(context), Pregame::requestOf(context));
}

const PopupClasses::Entry ENTRIES[] = {
    {EocPlayLevelPopup::NAME, beforeALevel<EocPlayLevelPopup>},
    {DizzyOffPlayLevelPopup::NAME, beforeALevel<DizzyOffPlayLevelPopup>},
    {EocLevelCompletedPopup::NAME,
     [](const PopupContext& context) -> Made {
         const EventDef* event = EventPopup::eventOf(context);
         return event ? rt::make<EocLevelCompletedPopup>(*event, LevelCompletedBasePopup::resultOf(context))
                      : nullptr;
     }},
    {EocLevelFailedPopup::NAME,
     [](const PopupContext& context) {
         return rt::make<EocLevelFailedPopup>(LevelPopup::levelOf(context), context.eventId);
     }},
    {EoCAreYouSurePopup::NAME, [](const PopupContext& context) -> Made {
         const EventDef* event = EventPopup::eventOf(context);
         return event ? rt::make<EoCAreYouSurePopup>(*event, context.levelId) : nullptr;
     }}};

// The party and the cup share their layouts, so this sets the event's own pictures.
void dressFor(const EventDef& event, rt::Container& layout) {
    const std::pair<std::string_view, const std::string&> pictures[] = {{"eventPicture", event.noticeImageLg},
                                                                        {"eventBadge", event.badgeImage},
                                                                        {"eventToken", event.playIcon}};
    for (const auto& child : layout.children()) {
        if (const auto group = child.as<rt::Container>()) dressFor(event, *group);
        for (const auto& [name, picture] : pictures)
            if (const auto image = child.as<rt::Image>(); image && image->name() == name && !picture.empty())
                image->setTexture(Singleton::assetManager().getTexture(picture), rt::Image::Fit::KeepSize);
    }
}

}  // namespace

// ---- before a level ----

void EndOfContentPlayLevelPopup::bind(rt::Binder& b) {
    MiniMapEventPlayLevelPopup::bind(b);
    b.need("goalText", _goalText);
    b.need("goalIcon", _goalIcon);
    b.need("highRollerBubble", _highRollerBubble);
    b.need("bubbleAmount", _bubbleAmount);
}

void EndOfContentPlayLevelPopup::init() {
    MiniMapEventPlayLevelPopup::init();
    setCollectionPieces();
    if (event()) {
        dressFor(*event(), *_sprite);
        const GoalArt goal(*event());
        goal.showIcon(_goalIcon);
        _goalText->setText(goal.preLevelLine);
    }
    const EventDef* table = Singleton::eventManager().runningPot();
    _highRollerBubble->setVisible(table && table->pointCollector);
    if (_highRollerBubble->visible())
        _bubbleAmount->setText(std::to_string(table->pointCollector->nextWinPays()));
    tap(_highRollerBubble, [this] { _highRollerBubble->setVisible(false); });
}

void EndOfContentPlayLevelPopup::onLeftBtnClick() {
    hasExpired() ? onExit() : MiniMapEventPlayLevelPopup::onLeftBtnClick();
}

// With `isEoCLevel`, a win counts for the Lake Regatta, and the board has the season's tokens, as in a level
// of the main map.
rt::Action EndOfContentPlayLevelPopup::onPlayCallback(StartGameDef start) const {
    return [play = MiniMapEventPlayLevelPopup::onPlayCallback(std::move(start))] {
        play();
        Singleton::sessionFlags().isEoCLevel = true;
    };
}

void EndOfContentPlayLevelPopup::leaveFlow() const {
    if (event()) Singleton::eventManager().eocEventLevelFlowManager(*event()).exitFlow();
    EocFlowManager::backToMap();
}

EocPlayLevelPopup::EocPlayLevelPopup(LevelDef level, RequestStartGameDef request)
    : EndOfContentPlayLevelPopup(std::move(level), std::move(request), PREGAME_LAYOUT, NAME) {
    _backKey = BackKey::Ignored;
}

void EocPlayLevelPopup::init() {
    EndOfContentPlayLevelPopup::init();
    _text_header->setText(localized("event_eoc_title"));
}

void EocPlayLevelPopup::onExit() {
    const rt::Ref<EocPlayLevelPopup> self(this);
    if (!closeQuietly()) return;
    if (hasExpired()) return leaveFlow();
    if (!event()->forComposite) Singleton::popupFlowManager().eventPlayPopup(*event());
}

DizzyOffPlayLevelPopup::DizzyOffPlayLevelPopup(LevelDef level, RequestStartGameDef request,
                                               std::string_view layoutName)
    : EndOfContentPlayLevelPopup(std::move(level), std::move(request),
                                 layoutName.empty() ? PREGAME_LAYOUT : layoutName, NAME) {
    if (layoutName.empty() && event()) _layoutName = event()->layoutOf("prelevel", PREGAME_LAYOUT);
}

void DizzyOffPlayLevelPopup::init() {
    EndOfContentPlayLevelPopup::init();
    if (event()) _text_header->setText(localized(event()->title));
    on(bus(), NotificationType::EVENT_EXPIRED, [this](const AboutEvent& expired) {
        if (expired.id == _request.eventId) onExit();
    });
}

void DizzyOffPlayLevelPopup::onExit() {
    const rt::Ref<DizzyOffPlayLevelPopup> self(this);
    if (!closeQuietly()) return;
    if (const EventDef* cup = Singleton::eventManager().getActiveEvent(EventTypes::EVENT_TYPE_DIZZY_OFF))
        NamedPopups::queueOnce(EOCHudPopup::NAME, {.eventId = cup->id});
    else
        Pregame::announceCancel();
    if (hasExpired()) leaveFlow();
}

// ---- after a win ----

EocLevelCompletedPopup::EocLevelCompletedPopup(const EventDef& event, LevelResult result)
    : LevelCompletedBasePopup(std::move(result),
                              event.layoutOf("complete", "eoc_after_party_event_complete_popup"), NAME),
      _eventId(event.id) {
    _backKey = BackKey::Closes;
}

void EocLevelCompletedPopup::bind(rt::Binder& b) {
    LevelCompletedBasePopup::bind(b);
    b.need("points", _points);
    b.need("goalIcon", _goalIcon);
}

void EocLevelCompletedPopup::init() {
    LevelCompletedBasePopup::init();
    const UserEventProgressVO progress = UserEventProgressVO::of(_eventId);
    _points->setText(
        rt::numberToText(progress.collectionScore - std::max(progress.previousCollectionScore, 0.0)));
    const EventDef* event = Singleton::eventManager().getEvent(_eventId);
    if (!event) return;
    // The next popup congratulates the player, so this one shows the event's title.
    if (_text_header) _text_header->setText(localized(event->title));
    dressFor(*event, *_sprite);
    GoalArt(*event).showIcon(_goalIcon);
}

void EocLevelCompletedPopup::checkEvents() {
    startEventTimer(Singleton::eventManager().getEvent(_eventId), _timerText);
}

void EocLevelCompletedPopup::closePopUp(rt::Action closed, TweenMotion motion) {
    const rt::Ref<EocLevelCompletedPopup> self(this);
    const bool wasLeaving = isLeaving();
    _ignoreExit = Singleton::eventManager().isActive(_eventId);
    LevelCompletedBasePopup::closePopUp(std::move(closed), std::move(motion));
    if (_ignoreExit && !wasLeaving && isLeaving())
        Singleton::popupFlowManager().preTransitionEventPopup({_levelDef, _score, _starsWon});
}

// ---- after a loss ----

void EocLevelFailedPopup::init() {
    LevelFailedBasePopup::init();
    if (_title && event() && !event()->title.empty())
        _title->setText(localized(event()->title));  // instead of the level's number
}

void EocLevelFailedPopup::initCenterImage() {
    if (_image) _image->setVisible(false);
}

EoCAreYouSurePopup::EoCAreYouSurePopup(const EventDef& event, int levelId)
    : AreYouSurePopup(levelId, event.id,
                      event.layoutOf("areyousure", "eoc_after_party_event_areyousure_popup"), NAME) {}

void EoCAreYouSurePopup::bind(rt::Binder& b) {
    AreYouSurePopup::bind(b);
    b.need("goalText", _goalText);
    b.need("goalIcon", _goalIcon);
}

void EoCAreYouSurePopup::init() {
    AreYouSurePopup::init();
    if (const std::string picture = pictureOf(_levelDef);
        _image && Singleton::assetManager().hasTexture(picture))
        _image->setTexture(texture(picture), rt::Image::Fit::KeepSize);
    if (!event()) return;
    GoalArt(*event()).showIcon(_goalIcon);
    _goalText->setText(atStake(*event()));
}

std::string EoCAreYouSurePopup::atStake(const EventDef& event) const {
    const rt::Value& quest = event.getQuestObject();
    if (event.leaderboard && quest["quest_type"] == "Score Type")
        return std::to_string(Singleton::gameController().board().score());
    std::string count;
    for (const QuestTracker& update : Singleton::questManager().getUpdates(_levelDef.numericId))
        if (quest["quest_type"] == update.questType && quest["target"] == update.objectType)
            count = std::to_string(update.count);
    return count;
}

std::string EoCAreYouSurePopup::pictureOf(const LevelDef& level) {
    const std::string_view mode = level.mode;
    if (mode == "boss_battle") return "boss_lose";
    if (mode == "collect_target")
        return std::string("collect_").append(level.firstArmature()).append("_lose");
    if (mode == "clear_tiles") return "capsule_lose";
    if (mode == "path") return "path_bibbo_lose";
    if (mode == "krzd") return "krzd_lose";

    const std::string season = Singleton::themeManager().currentSeasonalName();
    if (mode != "order_fulfillment" ||
        (season != ThemeManager::HALLOWEEN && season != ThemeManager::CHRISTMAS))
        return {};
    const char* dressed = season == ThemeManager::HALLOWEEN ? "order_lose_halloween" : "order_lose_christmas";
    return Singleton::assetManager().hasTexture(dressed) ? dressed : "order_lose";
}

}  // namespace game

// The popups before, during and after a level. If an event's document names an unknown class, a standard
// popup opens instead.
#include "board/session/GameController.h"
#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/level/keepplaying/OOMRevampPopup.h"
#include "features/level/popups/after/PostGameRevampPopup.h"
#include "features/level/popups/after/RetryRevampPopup.h"
#include "features/level/popups/before/Pregame.h"
#include "features/level/round/EditorLevelEndPopup.h"
#include "features/level/screen/ConfirmQuitGamePopUp.h"
#include "features/level/sliders/LevelEndSlider.h"
#include "features/level/sliders/LevelStartSlider.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/rewards/FirstTryWinManager.h"
#include "features/rewards/UnseenPrizes.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/NotificationRecords.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/GenericPopup.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

using Choice = PopupFlowManager::Choice;

constexpr const char* KEY_EVENT_COMPLETED = "CurrencyKeyEventCompletedPopup";
constexpr const char* PLAIN_COMPLETED = "LevelCompletedBasicPopup";

std::string& mapFlow() {
    return Singleton::sessionFlags().minimapCurrentFlow;
}

// The live event for which the level was played. Finds a team's contest even if the server has ended it
// during the level.
const EventDef* eventOf(const LevelDef& level, int playersLevel) {
    const EventManager& events = Singleton::eventManager();
    if (const EventDef* flow = events.flowEvent()) return flow;
    const EventDef* source = events.getEvent(level.source);
    return source && source->kind().isForTeams() ? source
                                                 : events.getValidActiveEventForLevel(level, playersLevel);
}

// True if the level was played under the rule for first-try wins. The win that brings the player to
// `minLevel` only unlocks that rule.
bool wentByAttempt(const LevelDef& level) {
    const FirstTryWinManager& firstTry = Singleton::firstTryWinManager();
    return firstTry.enabledOnLevel(level.numericId) &&
           RoundRecord::current().frontier() >= firstTry.firstTryWinConfig()->minLevel;
}

bool isPlayedForKeys(const EventDef& event) {
    return event.minimap && event.minimap->currency == "key";
}

Choice wonPopupOf(const EventDef& event, const LevelDef& level) {
    if (wentByAttempt(level) && Singleton::firstTryWinManager().isValidFlow(level) &&
        event.kind().stake != EventKind::Pot)
        return {PostGameRevampPopup::NAME.text()};
    if (const std::string own = event.getClass("complete"); !own.empty()) return {own, event.id};
    if (isPlayedForKeys(event) && mapFlow().empty()) return {KEY_EVENT_COMPLETED, event.id};
    return {event.kind().stake == EventKind::Streak || event.isWeekendLeague() ? PLAIN_COMPLETED
                                                                               : "LevelCompletedBasePopup"};
}

// The popup of an event that does not own the level, but gets keys or points for it.
std::optional<Choice> wonPopupOfABystander() {
    const EventManager& events = Singleton::eventManager();
    const EventDef* event = events.runningKeyEvent();
    for (const auto type : {EventTypes::EVENT_TYPE_COLLECTION, EventTypes::EVENT_TYPE_PLAYER_VS_PLAYER})
        if (!event) event = events.getActiveEvent(type);
    if (!event) return {};
    if (const std::string own = event->getClass("complete"); !own.empty()) return Choice{own, event->id};
    return isPlayedForKeys(*event) ? std::optional(Choice{KEY_EVENT_COMPLETED, event->id}) : std::nullopt;
}

std::string describeLoss(GameController& game) {
    const std::string_view mode = game.board().level().mode;
    if (mode == "order_fulfillment" || mode == "clear_tiles" || mode == "collect_target" || mode == "dig") {
        std::string text = "Goals Remaining:\n";
        for (const LevelRequirementDef& goal : game.board().goals) {
            if (goal.isComplete()) continue;
            const std::string color = goal.color == Color::NONE ? "" : std::string(nameOf(goal.color)) + ": ";
            text += goal.object_type.text() + (" " + color) + std::to_string(goal.left()) + ", ";
        }
        return text;
    }
    const double done = game.objectiveManager()->calculateGoalsRemainingRatio();
    const bool inPercent = mode == "path" || mode == "boss_battle";
    return "Goals Left: " +
           (inPercent ? rt::Value(100 - 100 * done).toString() + "%" : rt::Value(done).toString());
}

}  // namespace

// ---- before and during ----

void PopupFlowManager::queuePregamePopup(std::string_view popupClass, const LevelDef& level,
                                         const RequestStartGameDef& request) {
    const rt::Ref<BaseUIBuilderPopup> popup = Pregame::makePopup(popupClass, level, request);
    if (!FLPopUpManager::hasPopupInQueue(popup->getPopupName())) popup->pushToQueue();
}

void PopupFlowManager::showLevelUnavailablePopup() {
    TextManager& texts = Singleton::textManager();
    rt::make<GenericPopup>(texts.getText("level_unavailable_title"), texts.getText("level_unavailable_body"))
        ->pushToQueue();
}

void PopupFlowManager::showLevelStartSlider(const LevelDef& level) {
    rt::make<LevelStartSlider>(level)->displayPopUp();
}

void PopupFlowManager::showPrefailSlider(const LevelDef& level) {
    rt::make<OOMRevampPopup>(level)->displayPopUp();
}

void PopupFlowManager::showEndGameSlider(rt::Name type, int levelId) {
    if (Singleton::sessionFlags().levelFastTest && type == LevelEndSlider::LOSE)
        return showLevelResultData(false);
    const int multiplier = Singleton::firstTryWinManager().getRewardMultiplier(levelId);
    rt::make<LevelEndSlider>(type, levelId, multiplier)->displayPopUp();
}

// ---- won ----

Choice PopupFlowManager::chooseLevelCompletePopup(const LevelDef& level) {
    if (const EventDef* event = eventOf(level, RoundRecord::current().frontier()))
        return wonPopupOf(*event, level);
    if (const std::optional<Choice> choice = wonPopupOfABystander()) return *choice;
    mapFlow().clear();
    return {wentByAttempt(level) ? PostGameRevampPopup::NAME.text() : PLAIN_COMPLETED};
}

void PopupFlowManager::showLevelCompletePopup(const LevelResult& won) {
    const Choice choice = chooseLevelCompletePopup(won.level);
    const PopupContext context{
        .eventId = choice.eventId, .levelId = won.level.numericId, .score = won.score, .stars = won.stars};
    rt::Ref<BaseUIBuilderPopup> popup;
    if (choice.popupClass != PostGameRevampPopup::NAME.text())
        popup = makePopupNamed(choice.popupClass, context);
    if (!popup) popup = rt::make<PostGameRevampPopup>(won);
    popup->setExitCallback(UnseenPrizes::forgetTheWin);  // the popup may be closed before it has opened
    popup->displayPopUp(UnseenPrizes::forgetTheWin);
}

// ---- lost ----

Choice PopupFlowManager::chooseLevelFailPopup(const LevelDef& level, const EventDef* event) {
    const FirstTryWinManager& firstTry = Singleton::firstTryWinManager();
    const std::string retry = RetryRevampPopup::NAME.text();
    if (!event) return {firstTry.enabledOnLevel(level.numericId) ? retry : "GenericLevelFailedPopup"};
    if (const std::string own = event->getClass("failed"); !own.empty()) return {own, event->id};
    return firstTry.firstTryWinConfig()->enabled ? Choice{retry} : Choice{"LevelFailedBasePopup", event->id};
}

void PopupFlowManager::showLevelFailPopup(const LevelDef& level, const EventDef* event) {
    if (FLPopUpManager::hasPopupInQueue("LastResortPopup")) return;
    const Choice choice = chooseLevelFailPopup(level, event);
    const PopupContext context{.eventId = choice.eventId, .levelId = level.numericId};
    if (choice.popupClass == RetryRevampPopup::NAME.text() || !NamedPopups::queue(choice.popupClass, context))
        rt::make<RetryRevampPopup>(level)->pushToQueue();
}

void PopupFlowManager::showRelockPopup(const LevelDef& level, const EventDef& event) {
    NamedPopups::display("BnBLevelFailedPopup", {.eventId = event.id, .levelId = level.numericId});
}

// ---- left ----

void PopupFlowManager::showConfirmQuitGamePopup(const LevelDef& level) {
    const EventDef* event = eventOf(level, RoundRecord::current().frontier());
    if (!event) event = Singleton::eventManager().getEvent(level.source);
    const auto quit = [] {
        Singleton::user().incrementQuits();
        bus().send(NotificationType::FAIL_GAME, {.type = "quitButton"});
    };
    if (event && event->kind().isForTeams() &&
        NamedPopups::display("EventTeamConfirmQuitGamePopUp", {.eventId = event->id, .onConfirm = quit}))
        return;
    rt::make<ConfirmQuitGamePopUp>(quit, event ? event->id : "")->displayPopUp();
}

void PopupFlowManager::showQuitAppPopup() {
    rt::make<ConfirmQuitGamePopUp>()->pushToQueue();
}

// ---- started in the level editor ----

void PopupFlowManager::showLevelResultData(bool won) {
    GameController& game = Singleton::gameController();
    if (!game.board().hasLevel()) return bus().send(NotificationType::EXIT_GAME);
    const std::string title = std::to_string(game.board().level().numericId) + (won ? " WON" : " LOST");
    const std::string outcome =
        won ? "Moves left: " + std::to_string(game.matchManager().finalMovesLeft()) : describeLoss(game);
    rt::make<EditorLevelEndPopup>(title, "Score: " + std::to_string(game.board().score()) + "\n" + outcome)
        ->displayPopUp();
}

}  // namespace game

// How the traveller gets into a level, plays it, and goes on after a win or a loss.
#include "Traveller.h"

#include "board/session/GameController.h"
#include "features/level/boosters/BoostsElement.h"
#include "features/level/screen/GameMainScreen.h"
#include "features/promotions/CRMManager.h"
#include "services/ScreenID.h"
#include "services/player/User.h"
#include "services/worlds/HardLevelConfigVO.h"
#include "ui/boardview/GameView.h"

namespace journey {
namespace {

using namespace game;

// The goal is near if at most a sixth of it is missing, which is so in half of all losses.
constexpr int PART_THAT_IS_LITTLE = 6;
constexpr double A_HEART_SECONDS = 301;
constexpr int MOVES_LEFT_FOR_A_TOOL = 5;

AIStyle style = AIStyle::Weighing;
bool needsATool = false;  // whether to use a booster on the board when few moves are left

bool startTheGame(Traveller& player) {
    return player.pressIfReachable("playLoginButton") || player.pressIfReachable("playNotLoginButton");
}

bool useATool(Traveller& player, Cell cell) {
    for (std::size_t i = 0; i < BoostsElement::MOST_SLOTS; ++i) {
        const std::string slot = "boostSlot" + std::to_string(i);
        const auto amount = [&] {
            return player.shows(slot) ? rt::Value(player.textOf(slot + "/amountText")).toInt() : 0;
        };
        const int before = amount();
        if (before == 0 || !player.pressIfReachable(slot)) continue;
        player.wait(1);
        const GameView& view = *GameMainScreen::instance()->boardView();
        player.tap(view.coordinateContainer().localToGlobal(view.centreOf(cell)));
        const bool isUsed = player.waitUntil([&] { return amount() < before; }, 5);
        player.today.boostersUsed += isUsed;
        return isUsed || player.pressIfReachable(slot);  // the tool does nothing there, so it is put back
    }
    return false;
}

bool makeAMove(Traveller& player) {
    if (!Singleton::inited() || player.screen() != ScreenID::GAME_MAIN_SCREEN || !player.waitFor("board", 0))
        return false;
    Board& board = player.board();
    if (!board.interactable()) return false;
    if (board.matchManager().move() == 0) {
        ++player.today.tries;
        style = player.chance(player.nature.careful) ? AIStyle::Weighing : AIStyle::Random;
    }
    const std::optional<Move> move = board.boardMoveMaker().getAIMove(player.whim(), style);
    if (!move) return false;
    const bool isGettingLate = board.matchManager().moveLeft() <= MOVES_LEFT_FOR_A_TOOL;
    if (isGettingLate && std::exchange(needsATool, false) && useATool(player, move->from)) return true;
    player.swipe(*move);
    return true;
}

bool askForALevel(Traveller& player) {
    if (!player.isAtHome() || !player.wantsToPlay()) return false;
    if (player.hearts() > 0) return player.visit("nextLevelButton");
    player.waitInTheBackground(A_HEART_SECONDS);
    return true;
}

// Chooses a booster before a retry, and before a Hard level. When few moves are left, the traveller also uses
// a tool (a booster on the board): on each retry, and at the first try of a Hard level if there was no
// booster to choose. A traveller who spends nothing (Nature::saves) uses neither.
bool beginALevel(Traveller& player) {
    if (!player.wantsToPlay()) return player.dismiss();
    if (!player.waitFor("PregameRevampPopup/button_next", 0)) return false;
    const User& user = Singleton::user();
    const bool isRetry = user.getLevelFails(user.currentMapLevel()) > 0;
    needsATool = !player.nature.saves && (isRetry || HardLevelConfigVO::entryOf(user.currentLevelId()));
    if (needsATool) {
        for (const rt::Value owned = user.pregameBoosters(); const auto& [booster, count] : owned.members()) {
            if (count.toInt() == 0 || !player.pressIfReachable("PregameRevampPopup/" + booster)) continue;
            ++player.today.boostersUsed;
            needsATool = isRetry;
            break;
        }
    }
    return player.pressIfReachable("PregameRevampPopup/button_next");
}

bool isNearlyThere(const Board& board) {
    int left = 0, wanted = 0;
    for (const LevelRequirementDef& goal : board.goals) {
        left += std::max(goal.left(), 0);
        wanted += goal.value;
    }
    const bool isOnlyForAHeart = Traveller::isBeyondTheLastLevel();
    return left <= (isOnlyForAHeart ? 1 : std::max(1, wanted / PART_THAT_IS_LITTLE));
}

// A traveller who counts their coins buys moves only if the goal is near, and never with the last coins. Two
// purchases are the limit, because a boss can look nearly beaten again and again.
bool wouldGoOn(Traveller& player, int price) {
    constexpr double SHARE_BY_WHIM = 0.5;
    constexpr int SECOND_PRICE = 120;
    if (player.nature.spends) return true;
    if (!player.nature.counts) return player.chance(SHARE_BY_WHIM);
    return price <= SECOND_PRICE && Traveller::coins() >= 2 * price && isNearlyThere(Traveller::board());
}

bool runOutOfMoves(Traveller& player) {
    if (!player.waitFor("OOMRevampPopup/giveUpButton", 0)) return false;  // the popup is still coming in
    const char* label = player.shows("variantPlayButton") ? "variantCostText" : "costText";
    const int price = rt::Value(player.textOf(label)).toInt();
    const bool isPoor = player.coins() < price;
    // The game may give coins to a player who has hardly any.
    const bool isBroke = player.coins() < CRMManager::OOC_THRESHOLD;
    const bool asksInVain = isPoor && (!isBroke || std::exchange(player.today.hasAskedInVain, true));
    if (asksInVain || player.nature.saves || !wouldGoOn(player, price))
        return player.pressIfReachable("OOMRevampPopup/giveUpButton");
    player.today.continues += !isPoor;
    style = AIStyle::Weighing;  // plays with more care, because these moves were expensive
    return player.pressIfReachable("OOMRevampPopup/playButton") ||
           player.pressIfReachable("variantPlayButton");
}

// Takes the free spin, and pays for no other.
bool spinTheWheel(Traveller& player) {
    return player.pressIfReachable("spinButton") || player.pressIfReachable("button_no");
}

bool sayNo(Traveller& player) {
    return player.dismiss();
}

const Habit HABITS[] = {
    {Urge::Play, startTheGame},
    {Urge::Play, makeAMove},
    {Urge::Play, askForALevel},
    {"PregameRevampPopup", beginALevel},
    {"OOMRevampPopup", runOutOfMoves},
    {"AreYouSureRevampPopup",
     [](Traveller& player) { return player.pressIfReachable("AreYouSureRevampPopup/giveUpButton"); }},
    {"HardLevelSpinner", spinTheWheel},
    {"BonusMultSpinner", spinTheWheel},
    {"RetryRevampPopup",
     [](Traveller& player) { return player.hearts() > 0 ? player.pressLargestButton() : player.dismiss(); }},
    {"OutOfLivesPopUp", sayNo},
    {"PurchaseItemPopUp", sayNo},
};

}  // namespace
}  // namespace journey

#include "features/level/round/BoardService.h"

#include "board/ai/AIBatch.h"
#include "board/definitions/LevelDef.h"
#include "features/level/round/TransMachineRemote.h"
#include "features/level/tuning/EveryoneHardManager.h"
#include "features/rewards/FirstTryWinManager.h"
#include "features/store/SubscriptionManager.h"
#include "features/story/Narrative.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/layers/UIOverlayManager.h"
#include "runtime/Runtime.h"
#include "services/GameConfig.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/BoardEventType.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"

namespace game {

GameController& Singleton::gameController() {
    return BoardService::instance().controller();
}

BoardService& BoardService::instance() {
    return Singleton::service<BoardService>();
}

void BoardService::build() {
    Object::build();
    _machineRemote = rt::make<TransMachineRemote>(_controller.board());
    Singleton::user().setWonLastLevel(false);  // no level has been won since the game was opened
    _controller.canSwipeObjects = [](Cell from, Cell to) {
        return !Singleton::tutorialManager().active() ||
               UIOverlayManager::instance().canSwipeObjects(from, to);
    };
}

const std::shared_ptr<const BoardConfig>& BoardService::config() {
    if (_config && !Singleton::sessionFlags().levelFastTest) return _config;
    const BoardFeatures features{
        .powerup_direction_change = BootstrapConfig::getFeaturesConfig()->powerup_direction_change,
        .minTargetForMorph = BootstrapConfig::getFeaturesConfig()->minTargetForMorph,
        .shakeBoard = BootstrapConfig::getConfig(ConfigsNames::QOL_CONFIG)["shakeBoard"].toBool(),
        .magnetOn = GameConfig::MAGNET_ON,
        .krzdGreaseSwarm = BootstrapConfig::getFeaturesConfig()->krzdGreaseSwarm,
    };
    _config =
        std::make_shared<BoardConfig>(BootstrapConfig::getConfig(ConfigsNames::GAME_OBJECT_CONFIG),
                                      BootstrapConfig::getConfig(ConfigsNames::GAME_BOARD_CONFIG), features);
    return _config;
}

RoundOptions BoardService::optionsFor(const LevelDef& level) {
    RoundOptions options{.seed = rt::runtime().random().next(), .ceremonies = true};
    options.extraMoves =
        Singleton::subscriptionManager().getSubscriptionData("level_add_extra_move")["amount"].toInt();
    options.undo =
        std::ranges::any_of(level.boosters, [](const std::string& name) { return name.starts_with("undo"); });

    if (const EveryoneHardManager& hard = Singleton::everyoneHardManager(); hard.canApply(level))
        options.movesToReduce = hard.getMovesToReduce(&level);
    if (const FirstTryWinManager& firstTry = Singleton::firstTryWinManager();
        firstTry.enabledOnLevel(level.numericId))
        options.fixedStars =
            firstTry.getStarsByWinAttempt(firstTry.getLevelAttemptFinalValue(level.numericId, 1));

    const SessionFlagsVO& session = Singleton::sessionFlags();
    const bool inSeason = Singleton::seasonalNarrativeManager().isCurrentSeasonalSeasonActive();
    if (inSeason && (session.isNormalLevel || session.isEoCLevel)) options.tokens = this;
    return options;
}

void BoardService::aiPlayOneGame(const LevelDef& level) {
    const AIBatch game{
        .level = planOf(level),
        .games = 1,
        .style = Singleton::sessionFlags().aiRandomBatch ? AIStyle::Random : AIStyle::Weighing,
        .firstSeed = rt::runtime().random().next(),
    };
    bus().send(BoardEventType::AI_FINISHED_ONE_GAME, game.play().front().toValue());
}

int BoardService::drawEndGameBonus(const LevelDef& level, int movesLeft) {
    const auto game = std::make_unique<GameController>();
    game->loadLevel(planOf(level), {.seed = rt::runtime().random().next()});
    game->board().start();
    game->advanceTime();
    MatchManager& match = game->matchManager();
    match.setMove(match.moveLeft() - movesLeft);
    const int before = game->board().score();
    match.forceFanfare();
    game->advanceTime();
    return game->board().score() - before;
}

double BoardService::GetActualModifier() const {
    const rt::Value config = BootstrapConfig::getConfig(ConfigsNames::LEVEL_UNSTICKER_CONFIG);
    std::vector<rt::Value> entries(config.elements().begin(), config.elements().end());
    for (const auto& [name, entry] : config.members()) entries.push_back(entry);

    const int attempts =
        std::min(Singleton::user().getLevelValue(User::ATTEMPTS, RoundRecord::current().mapLevel()),
                 int(entries.size()));
    return attempts > 0 ? entries[attempts - 1]["progress_curve_scaler"].toDouble(1) : 1;
}

bool BoardService::carriesTokens(rt::Name type) const {
    return std::ranges::count(Singleton::seasonalNarrativeManager().getTokenObjects(), type) > 0;
}

bool BoardService::validateIfCanSpawnToken(rt::Name type, double shareWithTokens) {
    return Singleton::seasonalNarrativeManager().validateIfCanSpawnToken(type, shareWithTokens);
}

}  // namespace game

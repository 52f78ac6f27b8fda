#include "board/session/GameController.h"

#include "board/objectives/ObjectiveManagerFactory.h"

namespace game {

GameController::GameController() : _board(*this, _context) {}

GameController::~GameController() = default;

void GameController::setStage(BoardStage* stage) {
    _context.stage = stage;
    _context.happenings.clear();
    _board._showing = false;
    if (stage && _board.hasLevel()) stage->showBoard(_board);
}

void GameController::loadLevel(std::shared_ptr<const LevelPlan> level, const RoundOptions& options) {
    reset();
    createObjectiveManagers(*level);
    _level = std::move(level);
    layOut(options);
}

void GameController::resetForReplay(std::uint64_t seed) {
    rt::require(_level != nullptr, "there is no level to play again");
    RoundOptions options = _board.options();
    options.seed = seed;
    resetManagers();
    _board.reset();
    layOut(options);
}

void GameController::reset() {
    resetManagers();
    _board.reset();
    if (_context.stage) _context.stage->showBoard(_board);
}

void GameController::createObjectiveManagers(const LevelPlan& level) {
    _objectiveManager = ObjectiveManagerFactory::createManagerByLevelMode(level.mode, _board);
    for (std::size_t i = 0; i < _specialManagers.size(); ++i)
        _specialManagers[i] = createSpecialObjectManager(SpecialObjectManager::ALL[i], _board);
}

void GameController::resetManagers() {
    if (_objectiveManager) _objectiveManager->reset();
    forEachSpecialManager(&SpecialObjectManager::reset);
}

void GameController::layOut(const RoundOptions& options) {
    _board.loadLevel(_level, options);
    forEachSpecialManager(&SpecialObjectManager::init);
    _objectiveManager->init();
    _context.happenings.clear();
    if (_context.stage) _context.stage->showBoard(_board);
    _context.bus.send(&BoardListener::onLevelLoaded);
}

void GameController::forEachSpecialManager(void (SpecialObjectManager::*operation)()) {
    for (const auto& manager : _specialManagers)
        if (manager) (*manager.*operation)();
}

SpecialObjectManager* GameController::getSpecialObjectManager(rt::Name kind) const {
    for (std::size_t i = 0; i < _specialManagers.size(); ++i)
        if (SpecialObjectManager::ALL[i] == kind) return _specialManagers[i].get();
    return nullptr;
}

bool GameController::swipe(Cell from, Direction direction) {
    const Move move{from, direction};
    if (!_board.getObject(move.from) || !_board.getObject(move.to())) return false;
    if (_board.boosterSelected || (canSwipeObjects && !canSwipeObjects(move.from, move.to()))) return false;
    _clickSelector.reset();
    return _board.swipe(move);
}

void GameController::tap(Cell cell) {
    GameObject* piece = _board.getObject(cell);
    if (!piece || !_board.interactable() || _board.boosterSelected) return;
    if (godModeEnabled && piece->breakable()) {
        piece->explode();
        _board.resettle();
    } else {
        _clickSelector.select(piece);
    }
}

bool GameController::doPostMoveEffect(rt::Name kind) {
    SpecialObjectManager* manager = getSpecialObjectManager(kind);
    return manager && manager->doPostMoveEffect();
}

void GameController::runPostMoveFX() {
    _board.forEachObject([](GameObject& object) { object.runPostMoveFX(); });
}

void GameController::afterExplosions() {
    forEachSpecialManager(&SpecialObjectManager::afterExplosions);
}

std::vector<Recollection> GameController::remember() const {
    std::vector<Recollection> all{_objectiveManager->remember()};
    for (const auto& manager : _specialManagers)
        if (manager) all.push_back(manager->remember());
    return all;
}

}  // namespace game

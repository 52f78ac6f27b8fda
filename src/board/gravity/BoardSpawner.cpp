#include "board/gravity/BoardSpawner.h"

#include "board/session/Board.h"

namespace game {

BoardSpawner::BoardSpawner(Board& board) : _board(board), _merger(board) {}

void BoardSpawner::reset() {
    const auto full = [](const SpawnRules& rules) { return Source{&rules, rules.forced_spawn_queue.size()}; };
    _levelSource = full(_board.spawning);
    _namedSources.clear();
    for (const SpawnRules& rules : _board.spawnerRules) _namedSources.push_back(full(rules));
}

Recollection BoardSpawner::remember() {
    return [this, level = _levelSource, named = _namedSources] {
        _levelSource = level;
        _namedSources = named;
    };
}

bool BoardSpawner::spawn(GravityPass pass) {
    if (_board.isFull()) return false;
    bool spawned = false;
    for (const Cell spawner : _board.spawners()) spawned |= fillFrom(spawner, pass);
    if (!_board.spawners().empty()) return spawned;

    for (int x = 0; x < _board.width(); ++x) spawned |= fillFrom({x, _board.height()}, pass);
    return spawned;
}

bool BoardSpawner::fillFrom(Cell spawnPoint, GravityPass pass) {
    const Cell entry = spawnPoint.towards(Direction::N);
    for (int released = 0;; ++released) {
        const Path path = _merger.getDropPath(entry, pass);
        if (path.empty()) return released > 0;

        CreateData data = choosePiece(sourceAt(spawnPoint));
        data.cell = entry;
        GameObject& piece = _board.factory().createModel(data);
        if (_board.context().stage)
            _board.show(0, happened::Added{piece.look(), {Arrival::Refill, spawnPoint}});
        _merger.moveObject(piece, path, released);
        _board.welcome(piece);
    }
}

BoardSpawner::Source& BoardSpawner::sourceAt(Cell spawnPoint) {
    const std::vector<LevelPlan::NamedSpawner>& named = _board.level().namedSpawners;
    const auto found = std::ranges::find(named, spawnPoint, &LevelPlan::NamedSpawner::cell);
    return found == named.end() ? _levelSource : _namedSources[std::size_t(found - named.begin())];
}

CreateData BoardSpawner::choosePiece(Source& source) {
    // Six colours make few matches, so the cascade of the bonus after a win comes to an end.
    if (_board.matchManager().complete())
        return {.type = GameObjectType::MATCH_OBJECT,
                .color = _board.random().pick(ColorConfig::MATCH_COLORS)};

    const SpawnRules& rules = *source.rules;
    CreateData piece =
        source.forcedLeft > 0 ? rules.forced_spawn_queue[--source.forcedLeft] : drawFrom(rules.spawn_table);
    if (piece.color == Color::NONE && &source != &_levelSource)
        piece.color =
            _board.colors().selectColor(rules.colors.empty() ? _levelSource.rules->colors : rules.colors);
    return piece;
}

CreateData BoardSpawner::drawFrom(const std::vector<SpawnRules::Entry>& table) {
    double total = 0;
    for (const SpawnRules::Entry& entry : table) total += entry.percent;
    double drawn = table.empty() ? 0 : _board.random().uniform() * std::max(total, 1.0);
    for (const SpawnRules::Entry& entry : table) {
        drawn -= entry.percent;
        if (drawn < 0) return entry.piece;
    }
    return {.type = GameObjectType::MATCH_OBJECT};
}

}  // namespace game

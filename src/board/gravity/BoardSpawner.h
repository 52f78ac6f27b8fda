#pragma once
#include "board/gravity/BoardMerger.h"
#include "board/session/SpecialObjectManager.h"

#include <vector>

namespace game {

class Board;

// The refill: new pieces drop in from the spawn points until no more fit. The spawn points are the board's
// spawners; a board without spawners has a spawn point above each column.
class BoardSpawner {
public:
    explicit BoardSpawner(Board&);

    void reset();             // for the level that is on the board, with all forced queues full
    bool spawn(GravityPass);  // true when a piece was made
    Recollection remember();  // for undo: what the forced queues still hold

private:
    struct Source {
        const SpawnRules* rules;
        std::size_t forcedLeft;
    };

    bool fillFrom(Cell spawnPoint, GravityPass);
    Source& sourceAt(Cell spawnPoint);
    CreateData choosePiece(Source&);
    CreateData drawFrom(const std::vector<SpawnRules::Entry>& table);

    Board& _board;
    BoardMerger _merger;
    Source _levelSource{};
    std::vector<Source> _namedSources;  // parallel to LevelPlan::namedSpawners
};

}  // namespace game

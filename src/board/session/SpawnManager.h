#pragma once
#include "board/definitions/CreateData.h"
#include "board/stage/Happening.h"

#include <optional>
#include <vector>

namespace game {

class Board;

// Pieces that other pieces leave behind wait here until the reduce step is over. Then each lands in its cell,
// and replaces the piece that it was aimed at. If another piece has taken that cell by now, and it is not
// plain fruit, the new piece replaces the nearest plain fruit instead.
class SpawnManager {
public:
    explicit SpawnManager(Board&);

    void enqueueObject(const CreateData&, const Arrival& = {});
    bool spawnObjects();  // false when no piece was added
    bool empty() const { return _queue.empty(); }
    void reset() { _queue.clear(); }

private:
    struct Entry {
        CreateData piece;
        Arrival arrival;
        int layer;
        ObjectId target;
    };
    bool spawn(Entry);
    std::optional<Cell> findLandingCell(const Entry&) const;
    bool isCovered(Cell, int layer) const;

    Board& _board;
    std::vector<Entry> _queue;
};

}  // namespace game

#pragma once
#include "board/definitions/CreateData.h"
#include "board/stage/Happening.h"

#include <vector>

namespace game {

class Board;

// Pieces that other pieces leave behind wait here until the reduce step is over.
class SpawnManager {
public:
    explicit SpawnManager(Board&);

    void enqueueObject(const CreateData&, const Arrival& = {});
    bool spawnObjects();  // false when nothing came of it
    bool empty() const { return _queue.empty(); }
    void reset() { _queue.clear(); }

private:
    struct Entry {
        CreateData piece;
        Arrival arrival;
    };
    bool spawn(const Entry&);

    Board& _board;
    std::vector<Entry> _queue;
};

}  // namespace game

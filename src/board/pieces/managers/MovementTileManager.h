#pragma once
#include "board/model/GameObject.h"
#include "board/session/SpecialObjectManager.h"

#include <optional>

namespace game {

// A track of tiles that each point to the next. After a tile with a wrap start, the track continues at the
// wrap end with the same number, wherever that is.
class MovementTileManager : public SpecialObjectManager {
public:
    static constexpr int TRACK_LAYER = GameObjectType::getLayerIdFromType(GameObjectType::CONVEYOR_BELT);
    static constexpr int WRAP_LAYER = GameObjectType::getLayerIdFromType("conveyor_beltwrap_start");

    static bool canRide(const GameObject&);  // false for holes, and for what covers several cells
    static Direction directionOf(const GameObject& tile);

protected:
    struct Track {
        rt::Name tile;
        rt::Name wrapStart;
        rt::Name wrapEnd;
    };

    MovementTileManager(Board& board, const Track& track) : _board(board), _track(track) {}

    Board& board() const { return _board; }
    ObjectList tilesOfType(rt::Name type) const;
    std::optional<Cell> destinationOf(const GameObject& tile) const;  // none where the track ends
    std::optional<Cell> findTrackUnder(rt::Name type, int number) const;
    void carry(GameObject& piece, Cell to, double time) const;

private:
    Board& _board;
    Track _track;
};

}  // namespace game

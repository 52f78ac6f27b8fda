#pragma once
#include "board/model/Cell.h"
#include "runtime/display/QuadBatch.h"

namespace game {

class AbstractBoard;

// Draws a tile under every playable cell, and a frame with a shadow round the shape that these cells form.
class TilesBuilder {
public:
    explicit TilesBuilder(const AbstractBoard&);
    explicit TilesBuilder(Cell size) : _size(size) {}  // a board of `size` columns and rows, without holes

    rt::Ref<rt::QuadBatch> buildTiles();

private:
    // A cell rotated so that one of its sides is at the top. So one rule serves all four sides and corners.
    struct Turned;

    void addShadow(Cell);
    void addTile(Cell);
    void addEdge(const Turned&);
    void addCorner(const Turned&);
    void add(std::string_view textureName, const rt::Rect& target, const rt::Matrix& = {});

    bool isPlayable(Cell) const;
    rt::Rect areaOf(Cell) const;

    Cell _size;
    const AbstractBoard* _board = nullptr;
    rt::Ref<rt::QuadBatch> _batch;
};

}  // namespace game

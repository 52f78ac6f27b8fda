#include "features/level/popups/shared/GoalPieces.h"

#include "board/definitions/LevelDef.h"
#include "board/session/Board.h"
#include "runtime/controls/Group.h"
#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"

namespace game {

namespace {

// The same piece may look different for another character: Quillon's cargo comes in crates.
std::string iconOf(std::string_view color, std::string_view objectType, std::string_view character) {
    const std::string icon = "qst_icon_" + std::string(color.empty() ? objectType : color);
    const std::string own = icon + "_" + std::string(character);
    return Singleton::assetManager().hasTexture(own) ? own : icon;
}

bool countsEachGoal(std::string_view mode) {
    return mode == "order_fulfillment" || mode == "clear_tiles" || mode == "collect_target";
}

}  // namespace

GoalPieces::Pieces GoalPieces::goalsOf(const LevelDef& level) {
    if (level.mode == "boss_battle")
        return std::vector<Piece>{{"qst_icon_boss_no"}, {"qst_icon_boss_arrow"}, {"qst_icon_boss_yes"}};
    if (level.mode == "path") return std::vector<Piece>{{"qst_icon_battery"}};
    if (!countsEachGoal(level.mode) && level.mode != "krzd") return {};
    std::vector<Piece> pieces;
    for (const rt::Value& goal : level.goals) {
        const int value = level.mode == "krzd" ? 0 : goal["value"].toInt();
        pieces.push_back({iconOf(goal["color"].text(), goal["object_type"].text(), goal["armature"].text()),
                          value != 0 ? value : int(level.goals.size())});
        if (value == 0) break;
    }
    return pieces;
}

GoalPieces::Pieces GoalPieces::leftOn(const Board& board, std::string_view mode) {
    if (mode == "path") return std::vector<Piece>{{"core", 1}};
    if (!countsEachGoal(mode) && mode != "krzd") return {};
    std::vector<Piece> pieces;
    for (const LevelRequirementDef& goal : board.goals) {
        if (goal.left() <= 0) continue;
        if (mode != "krzd")
            pieces.push_back(
                {iconOf(goal.color == Color::NONE ? "" : nameOf(goal.color), goal.object_type, goal.armature),
                 goal.left()});
        else if (pieces.empty())
            pieces.push_back({iconOf("", board.goals.front().object_type, ""), goal.left()});
        else
            *pieces.front().count += goal.left();
    }
    return pieces;
}

void GoalPieces::bind(rt::Binder& b) {
    b.maybe("pieceLayout", _pieceLayout);
    for (int number = 1; Slot & slot : _slots) {
        const std::string suffix = std::to_string(number++);
        b.maybe("piece" + suffix, slot.piece);
        b.maybe("pieceIcon" + suffix, slot.icon);
        b.maybe("pieceCount" + suffix, slot.count);
    }
}

void GoalPieces::show(const Pieces& pieces, rt::DisplayObject* sign) const {
    if (!_pieceLayout) return;
    if (sign) sign->setVisible(pieces.has_value());
    _pieceLayout->setArrangement(
        {.kind = rt::Arrangement::Horizontal, .hAlign = rt::HAlign::Center, .vAlign = rt::VAlign::Center});
    AssetManager& assets = Singleton::assetManager();
    for (std::size_t i = 0; i < _slots.size(); ++i) {
        const Slot& slot = _slots[i];
        if (!slot.piece || !slot.icon || !slot.count) continue;
        slot.piece->setVisible(pieces && i < pieces->size());
        if (!slot.piece->visible()) continue;
        const auto& [icon, count] = (*pieces)[i];
        slot.icon->setTexture(assets.getTexture(assets.hasTexture(icon) ? icon : "qst_icon_any"),
                              rt::Image::Fit::KeepSize);
        slot.count->setVisible(count.has_value());
        slot.count->setText(std::to_string(count.value_or(0)));
    }
}

}  // namespace game

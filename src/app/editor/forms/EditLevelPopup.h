#pragma once

#include "app/editor/forms/EditorPopup.h"
#include "app/editor/model/EditorBoard.h"

namespace game {

// Edits a level's settings, such as its mode, goals and spawning. Nothing reaches the level before "OK",
// which sends COMPLETE.
class EditLevelPopup : public EditorPopup {
public:
    explicit EditLevelPopup(EditorBoard& board)
        : EditorPopup(std::string("Level ").append(board.level()->name()), {1200, 1000}), _board(&board) {}

private:
    void build() override;
    void addBasics();
    void addBossSection();
    void addScoresAndBoosters();
    void addSpawning();
    void addVignette();
    void writeLevel();
    LevelDef& level() const { return *_board->level(); }

    // ---- GoalBuilder.cpp ----
    void addGoalBuilder();
    void switchMode();
    void onGoalTypeChange();
    int suggestedAmount() const;
    void followBoss();
    rt::Value armatureFor(const rt::Value& goal) const;
    void addGoal();

    rt::Ref<EditorBoard> _board;
    rt::TextInput *_title = nullptr, *_movesToTrigger = nullptr, *_numberOfBreakers = nullptr;
    std::array<rt::TextInput*, 3> _scores{};
    rt::PickerList *_mode = nullptr, *_difficulty = nullptr, *_attack = nullptr, *_vignette = nullptr;
    DataGrid *_goals = nullptr, *_limit = nullptr, *_colors = nullptr, *_spawnTable = nullptr;
    EditPopupDataGrid *_pregameBoosters = nullptr, *_boosters = nullptr, *_data = nullptr, *_queue = nullptr;

    std::string _goalKind;
    rt::PickerList *_goalType = nullptr, *_pathMovement = nullptr, *_goalColor = nullptr,
                   *_armature = nullptr;
    rt::TextInput *_amount = nullptr, *_movesToAward = nullptr;
    rt::TextInput *_percentToFlood = nullptr, *_layerToFlood = nullptr, *_runnerSpeed = nullptr;
    rt::TextInput* _movesTillRun = nullptr;
};

}  // namespace game

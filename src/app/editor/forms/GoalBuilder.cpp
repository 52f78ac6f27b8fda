// The inputs for a new goal in the level's settings. The level's mode decides which goals they offer.
#include "app/editor/forms/EditLevelPopup.h"
#include "app/editor/model/EditorText.h"
#include "app/editor/model/LevelsTemplate.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/FeaturesConfigVO.h"
#include "ui/developer/PlumageUIUtil.h"

namespace game {
namespace {

using rt::Value;
using namespace EditorText;

struct GoalsOfMode {
    std::string_view mode, kind, types, armatures;
    std::string_view usualType;  // if empty, the first type
};
constexpr GoalsOfMode OTHER_MODES{"", "customer", "customer_goal_types", "customer_armatures"};
constexpr GoalsOfMode GOALS_OF_MODES[]{
    {"path", "path", "path_goal_types", "path_armatures"},
    {"boss_battle", "boss", "boss_goal_types", "boss_armatures"},
    {"kitchen_fire", "fire", "fire_goal_types", "customer_armatures"},
    {"krzd", "krzd", "krzd_goal_types", "krzd_armatures"},
    {"order_fulfillment", "customer", "customer_goal_types", "customer_armatures", "match_object"},
    {"clear_tiles", "customer", "customer_goal_types", "customer_armatures", "cracker"},
    {"collect_target", "customer", "customer_goal_types", "customer_armatures", "popsicle"},
};

constexpr std::pair<std::string_view, std::string_view> ATTACKS_OF_BOSSES[]{
    {"bossOstrich", "column"}, {"bossTebbin", "row"}, {"bossVossberg", "2x2"}, {"bossReaper", "scatter"}};

constexpr std::string_view RUNNER_SPEED = "krzdAnimationDuration";

std::vector<std::string> offered(std::string_view key) {
    return textsOf(LevelsTemplate::get(key));
}

// Levels do not store the runner's speed: it changes for all of them, and is lost when the game ends.
void setRunnerSpeed(double seconds) {
    Value features = BootstrapConfig::getConfig(ConfigsNames::FEATURES_CONFIG);
    if (!std::isfinite(seconds)) return;
    Singleton::bootstrapConfig().loadCustomVO<FeaturesConfigVO>(features.set(RUNNER_SPEED, seconds),
                                                                ConfigsNames::FEATURES_CONFIG);
}

}  // namespace

void EditLevelPopup::addGoalBuilder() {
    addText("Add Customer:").setTint(0xffd23a);
    _goalType = &addPicker("goal_type:", {});
    _pathMovement = &addPicker("path_movement:", sortedIgnoringCase(offered("path_movement_types")));
    _amount = &addInput("goal_amount:");
    _amount->setMaxChars(5);
    _goalColor = &addPicker("goal_color:", offered("customer_colors"));
    _movesToAward = &addInput("moves to award");
    _armature = &addPicker("goal_armature:", {});
    _percentToFlood = &addInput("percent of board to flood");
    _layerToFlood = &addInput("layer of grease");
    _runnerSpeed =
        &addInput("krzd animation speed",
                  BootstrapConfig::getConfig(ConfigsNames::FEATURES_CONFIG)[RUNNER_SPEED].toString("-1"));
    _movesTillRun = &addInput("moves till run");
    addRow().addChild(PlumageUIUtil::buttonWithLabelAndCallback(scope(), "Add", [this] { addGoal(); }));

    on(*_goalType, rt::CHANGE, [this] { onGoalTypeChange(); });
    on(*_pathMovement, rt::CHANGE, [this] { onGoalTypeChange(); });
    on(*_armature, rt::PickerList::PICKED, [this] { followBoss(); });
}

void EditLevelPopup::switchMode() {
    const auto found = std::ranges::find(GOALS_OF_MODES, _mode->selectedItem(), &GoalsOfMode::mode);
    const GoalsOfMode& goals = found == std::end(GOALS_OF_MODES) ? OTHER_MODES : *found;
    _goalKind = goals.kind;
    _goalType->setItems(sortedIgnoringCase(offered(goals.types)));
    if (!goals.usualType.empty()) _goalType->setSelectedItem(goals.usualType);
    _armature->setItems(offered(goals.armatures));
    onGoalTypeChange();

    showRowOf(*_pathMovement, _goalKind == "path");
    showRowOf(*_attack, _goalKind == "boss");
    for (auto* input : {_movesToAward, _movesToTrigger, _numberOfBreakers})
        showRowOf(*input, _goalKind == "boss");
    for (auto* input : {_percentToFlood, _layerToFlood, _runnerSpeed, _movesTillRun})
        showRowOf(*input, _goalKind == "krzd");
}

void EditLevelPopup::onGoalTypeChange() {
    _goalColor->setEnabled(_goalType->selectedItem() == "match_object");
    _amount->setText(std::to_string(suggestedAmount()));
}

int EditLevelPopup::suggestedAmount() const {
    const std::string type = _goalType->selectedItem();
    if (type == "popsicle" || type == "popsicle_other") return _board->countObjects(Layer::TARGETS);
    if (type == "match_object" || _goalKind == "fire") return 1;  // for fires, 1 means all of them
    return std::max(1, _board->countCollectible(type));
}

void EditLevelPopup::followBoss() {
    for (const auto& [boss, attack] : ATTACKS_OF_BOSSES)
        if (boss == _armature->selectedItem()) _attack->setSelectedItem(attack);
}

Value EditLevelPopup::armatureFor(const Value& goal) const {
    if (_armature->selectedItem() != "default") return _armature->selectedItem();
    const Value entry = LevelsTemplate::get("customer_armature_lookup")[goal["object_type"].text()];
    if (entry.isObject()) return entry[goal["color"].text()];
    return entry.isText() ? entry : "orlo";
}

void EditLevelPopup::addGoal() {
    const std::string wanted = _goalType->selectedItem();
    const bool isCoating = wanted == "chocolate_modifier";  // the goal's type and object are then the same
    Value goal = Value::object({{"type", isCoating ? wanted : _goalKind}, {"object_type", wanted}});
    if (_goalColor->enabled()) goal.set("color", _goalColor->selectedItem());
    goal.set("value", leadingNumber(_amount->text()));
    if (_goalKind == "boss") goal.set("moves_to_award", leadingNumber(_movesToAward->text()));
    if (_goalKind == "path") goal.set("path_movement", _pathMovement->selectedItem());
    if (_goalKind == "krzd") {
        goal.set("percent_to_flood", leadingNumber(_percentToFlood->text()));
        goal.set("layer_to_flood", leadingNumber(_layerToFlood->text()));
        goal.set("moves_till_run", leadingNumber(_movesTillRun->text()));
        setRunnerSpeed(rt::textToNumber(_runnerSpeed->text()));
    }
    goal.set("armature", armatureFor(goal));
    _goals->setData(Value(_goals->data()).add(std::move(goal)));
    scrollIntoView(*_goals);
}

}  // namespace game

#include "board/pieces/ComponentSettings.h"

#include "board/definitions/GameObjectType.h"
#include "board/pieces/ComponentState.h"

#include <climits>

namespace game {
namespace {

using Settings = ComponentSettings;

[[noreturn]] void refuse(std::string_view what, std::string_view value) {
    throw rt::LoadError(std::string(what) + " \"" + std::string(value) + "\"");
}

ComponentType readComponentType(rt::Name name) {
    const std::optional<ComponentType> type = componentTypeNamed(name);
    if (!type) refuse("there is no component", name);
    return *type;
}

Settings::Breaker readBreaker(PieceData data) {
    Settings::Breaker breaker{breakTypeNamed(data["shape"].asName()), colorNamed(data["color"].asName("any")),
                              data["morph_types"].asNames()};
    if (breaker.morphTypes.size() > ComponentState::MAX_MORPH_TYPES)
        refuse("a breaker has too many morph types:", breaker.morphTypes.back());
    return breaker;
}

Settings::ProximityExplode readProximityExplode(PieceData data) {
    const rt::Name function = data["function"].asName("explode");
    const bool force = function == rt::Name("forceExplode");
    if (!force && function != rt::Name("explode")) refuse("proximity_explode has no function", function);
    return {force};
}

Settings::Countdown readCountdown(PieceData data) {
    Settings::Countdown countdown{.explodeNum = data["explodeNum"].asInt(),
                                  .explodeParticle = data["explodeParticle"].asNames()};
    if (const rt::Name type = data["activate_component_type"].asName(); !type.empty())
        countdown.activates = readComponentType(type);
    return countdown;
}

Settings::GoalThreshold readGoalThreshold(PieceData data) {
    Settings::GoalThreshold threshold{.limit = data["limit"].asInt(3),
                                      .objectType = data["object_type"].asName()};
    for (const PieceData action : data["actions"].items())
        threshold.actions.push_back({readComponentType(action.key()), action});
    return threshold;
}

Settings::SpawnOnExplode::Strategy strategyNamed(rt::Name name) {
    using enum Settings::SpawnOnExplode::Strategy;
    if (name == rt::Name("object_location")) return ObjectLocation;
    if (name == rt::Name("random")) return Random;
    return name == rt::Name("goal_based") ? GoalBased : Nowhere;
}

Settings::SpawnOnExplode::Tween tweenNamed(rt::Name name) {
    using enum Settings::SpawnOnExplode::Tween;
    if (name.empty() || name == rt::Name("none")) return None;
    return name == rt::Name("cloningMachine") ? CloningMachine : Launch;
}

Settings::SpawnOnExplode readSpawnOnExplode(PieceData data) {
    Settings::SpawnOnExplode spawn{
        .strategy = strategyNamed(data["strategy"].asName("object_location")),
        .count = data["count"].asInt(1),
        .types = data["types"].asNames(),
        .color = colorNamed(data["color"].asName()),
        .colorOfTarget = data["color"].asName() == Settings::SpawnOnExplode::TARGET,
        .data = data["data"],
        .tween = tweenNamed(data["tween"].asName()),
        .tweenInfo = data["tweenInfo"].given() ? data["tweenInfo"] : PieceData::emptyRecord(),
        .filterTypes = data["filter_types"].asNames(),
        .onlyWithoutModifier = data["filter_hasModifier"].asBool(true),
        .filterColor = colorNamed(data["filter_color"].asName()),
        .triggerByRainbow = data["trigger_by_rainbow"].asBool(),
        .ignoreExplodeCount = data["ignore_explodeCount"].asBool(),
        .explodeThreshold = data["explode_threshold"].asInt(INT_MAX),
    };
    for (const rt::Name type : data["modifier_types"].asNames())
        spawn.modifierTypes.push_back(modifierTypeNamed(type));
    for (const PieceData layer : data["blocked_layers"].items()) {
        if (layer.asInt() < 0 || layer.asInt() >= GameObjectType::NUM_OF_LAYER)
            refuse("there is no layer", std::to_string(layer.asInt()));
        spawn.blockedLayers.push_back(layer.asInt());
    }
    return spawn;
}

}  // namespace

void ComponentSettings::read(PieceData components) {
    const auto of = [&](ComponentType type) { return components[nameOf(type)]; };
    const PieceData counting = of(ComponentType::COLLECTIBLE);
    const PieceData layers = of(ComponentType::LAYERED);
    const PieceData stopping = of(ComponentType::KILL_BREAKER);

    breaker = readBreaker(of(ComponentType::BREAKER));
    morph = {of(ComponentType::MORPH)["type"].asName()};
    collectible = {counting["repeatable"].asBool(), counting["layer"].asInt(-1)};
    layered = {layers["repeatable"].asBool(), layers["explodeNum"].asInt(1), layers["explodeCount"].asInt()};
    killBreaker = {stopping["standard"].asBool(), stopping["booster"].asBool()};
    proximityExplode = readProximityExplode(of(ComponentType::PROXIMITY_EXPLODE));
    countdown = readCountdown(of(ComponentType::COUNTDOWN));
    goalThreshold = readGoalThreshold(of(ComponentType::GOAL_THRESHOLD));
    creep = {of(ComponentType::CREEP)["spawn_type"].asName()};
    molecule = {of(ComponentType::MOLECULE)["moleculeState"].asInt(1),
                of(ComponentType::MOLECULE)["moleculeExplodesAt"].asInt(4)};
    showsAfterMove =
        of(ComponentType::PARTICLE)["on_post_move"].given() || of(ComponentType::SFX)["postMove"].given();
    spawnOnExplode = readSpawnOnExplode(of(ComponentType::SPAWN_ON_EXPLODE));
}

}  // namespace game

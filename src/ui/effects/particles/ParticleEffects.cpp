#include "ui/effects/particles/ParticleEffects.h"

#include "data/formats/Amf3.h"
#include "data/formats/Compression.h"
#include "services/ServicesManager.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "ui/effects/particles/ParticleOptimizer.h"

namespace game {
namespace {

constexpr int LARGEST_BURST = 1000;
constexpr std::string_view ASSET = "ParticleSystem", FILE_NAME = "ParticleSystem.data";

struct FixedKey {
    rt::Name key, texture;
};
constexpr FixedKey FIXED_KEYS[] = {
    {"particle1", "sys_particle_1"}, {"particle2", "transitionEffect"},
    {"particle3", "sys_particle_2"}, {"brownieBurst", "brownieBurst_particle"},
    {"magnetSpark", "magnetCenter"}, {"breakerSpark", "breaker_burst"},
};

void deactivate(ParticleField& field, PresetKeys keys, ParticleEmitter::Kind kind) {
    for (const rt::Name key : keys) {
        const auto found = std::ranges::find_if(field.emitters(), [&](const auto& emitter) {
            return emitter->preset() == key && emitter->kind() == kind;
        });
        if (found != field.emitters().end()) field.removeEmitter(**found);
    }
}

}  // namespace

ParticleEffects& Singleton::particleEffects() {
    return servicesManager().getService<ParticleEffects>();
}

void ParticleEffects::parsePresets() {
    AssetManager& assets = Singleton::assetManager();
    const auto* packed = assets.getByteArray(ASSET);
    if (!packed) throw rt::LoadError("ParticleSystem.data: it is not loaded");
    const std::string records = rt::uncompress(*packed, FILE_NAME);
    for (const rt::Value& record : rt::readAmf3Sequence(records, FILE_NAME)) readPresets(record);
    assets.removeByteArray(ASSET);
    _presetParsed = true;
}

void ParticleEffects::readPresets(const rt::Value& record) {
    if (!record.has("fileName"))
        throw rt::LoadError(
            "FatalError: There is a JSON file in 'ParticleSystem.data' that couldn't be loaded, "
            "missing property 'fileName'");
    for (const auto& [key, texture] : FIXED_KEYS) ParticleCommons::instance().add(key, texture);
    for (const rt::Value& name : record["names"].elements()) {
        try {
            readPreset(rt::Name::of(name.text()), record["settings"][name.text()]);
        } catch (const rt::LoadError& error) {
            throw rt::LoadError("ParticleSystem.data: preset " + name.toString() + ": " + error.what());
        }
    }
}

void ParticleEffects::readPreset(rt::Name name, const rt::Value& written) {
    ParticleSettings settings;
    if (written.has("like")) {
        const Preset* model = find(rt::Name::of(written["like"].text()));
        if (!model)
            throw rt::LoadError("it is like " + written["like"].toString() + ", which is not before it");
        settings = model->settings;
    }
    rt::fromValue(written, settings);
    if (settings.forceCount > LARGEST_BURST)
        throw rt::LoadError("its forceCount is above " + std::to_string(LARGEST_BURST));
    for (const rt::Name texture : settings.key) {
        if (std::ranges::count(_textureKeys, texture) == 0) _textureKeys.push_back(texture);
        ParticleCommons::instance().add(texture, texture);
    }
    _presets[name] = {settings, rt::make<ParticleEmitter>(settings, name)};
}

std::vector<rt::Name> ParticleEffects::getPresetKeys() const {
    std::vector<rt::Name> names;
    for (const auto& [name, preset] : _presets) names.push_back(name);
    return names;
}

void ParticleEffects::initField(ParticleField& field, std::optional<PresetKeys> particleTexture, Pool pool) {
    if (!_presetParsed) return;
    const auto learned =
        pool == Pool::AsLearned ? ParticleOptimizer::storedCounts() : ParticleOptimizer::Counts{};
    const auto add = [&](rt::Name key, rt::Name texture) {
        const auto count = learned.find(texture.text());
        field.addKey(key, texture, count == learned.end() ? 0 : count->second);
    };
    for (const auto& [key, texture] : FIXED_KEYS) add(key, texture);
    std::vector<rt::Name> added;
    for (const rt::Name texture : particleTexture.value_or(_textureKeys)) {
        if (std::ranges::count(added, texture) > 0) continue;
        added.push_back(texture);
        add(texture, texture);
    }
}

const ParticleEffects::Preset* ParticleEffects::find(rt::Name name) const {
    const auto found = _presets.find(name);
    return found == _presets.end() ? nullptr : &found->second;
}

template <class Emitter> rt::Ref<Emitter> ParticleEffects::emitterOf(rt::Name name) const {
    const Preset* preset = find(name);
    return preset ? rt::make<Emitter>(preset->settings, name) : nullptr;
}

rt::Ref<ParticleEmitter> ParticleEffects::getPresetEmitter(rt::Name name) const {
    return emitterOf<ParticleEmitter>(name);
}

rt::Ref<ParticleLineEmitter> ParticleEffects::getPresetLineEmitter(rt::Name name) const {
    return emitterOf<ParticleLineEmitter>(name);
}

rt::Ref<ParticleAdvanceEmitter> ParticleEffects::getPresetAdvanceEmitter(rt::Name name) const {
    return emitterOf<ParticleAdvanceEmitter>(name);
}

// ---- effects that play once ----

void ParticleEffects::executePresetEffects(ParticleField& field, rt::Point at, PresetKeys keys,
                                           double delay) {
    for (const rt::Name key : keys)
        if (const Preset* preset = find(key)) field.burst(preset->burster, at, delay);
}

void ParticleEffects::executeTinted(ParticleField& field, rt::Point at, PresetKeys keys, rt::Color tint) {
    for (const rt::Name key : keys) {
        const Preset* preset = find(key);
        if (!preset) continue;
        preset->burster->tint = tint;
        field.burst(preset->burster, at);
        preset->burster->tint = preset->settings.tint;
    }
}

void ParticleEffects::executePresetLineEffects(ParticleField& field, rt::Point from, rt::Point to,
                                               PresetKeys keys) {
    for (const rt::Name key : keys) {
        const auto emitter = getPresetLineEmitter(key);
        if (!emitter) continue;
        emitter->setEnds(from, to);
        emitter->emitForce(field);
    }
}

void ParticleEffects::executePresetAdvanceEffects(ParticleField& field, Points path, PresetKeys keys) {
    for (const rt::Name key : keys) {
        const auto emitter = getPresetAdvanceEmitter(key);
        if (!emitter) continue;
        emitter->setBezierArray(path);
        emitter->emitForce(field);
    }
}

// ---- effects that run for a while ----

ParticleEffects::Emitters ParticleEffects::createPresetEffects(ParticleField& field, rt::Point at,
                                                               PresetKeys keys) {
    Emitters emitters;
    for (const rt::Name key : keys) {
        const auto emitter = getPresetEmitter(key);
        if (!emitter) continue;
        emitter->jumpTo(at);
        emitters.push_back(emitter);
    }
    field.addEmitters(emitters);
    return emitters;
}

ParticleEffects::Emitters ParticleEffects::trail(ParticleField& field, rt::DisplayObject& leader,
                                                 PresetKeys keys, rt::Point offset) {
    Emitters emitters = createPresetEffects(field, leader.localTo(field, leader.pivot() + offset), keys);
    for (const auto& emitter : emitters) emitter->follow(leader, offset);
    return emitters;
}

void ParticleEffects::removePresetEffects(const Emitters& emitters) {
    for (const auto& emitter : emitters) emitter->leaveField();
}

void ParticleEffects::activatePresetLineEffects(ParticleField& field, rt::Point from, rt::Point to,
                                                PresetKeys keys) {
    for (const rt::Name key : keys) {
        const auto emitter = getPresetLineEmitter(key);
        if (!emitter) continue;
        emitter->setEnds(from, to);
        field.addEmitter(emitter);
    }
}

void ParticleEffects::activatePresetAdvanceEffects(ParticleField& field, Points path, PresetKeys keys) {
    for (const rt::Name key : keys) {
        const auto emitter = getPresetAdvanceEmitter(key);
        if (!emitter) continue;
        emitter->setBezierArray(path);
        field.addEmitter(emitter);
    }
}

void ParticleEffects::deactivatePresetEffects(ParticleField& field, PresetKeys keys) {
    deactivate(field, keys, ParticleEmitter::Kind::Point);
}

void ParticleEffects::deactivatePresetLineEffects(ParticleField& field, PresetKeys keys) {
    deactivate(field, keys, ParticleEmitter::Kind::Line);
}

void ParticleEffects::deactivatePresetAdvanceEffects(ParticleField& field, PresetKeys keys) {
    deactivate(field, keys, ParticleEmitter::Kind::Path);
}

void ParticleEffects::staticTrailEmission(ParticleField& field, const Journey& journey, PresetKeys trail,
                                          PresetKeys startKeys, PresetKeys endKeys) {
    for (const auto& emitter : createPresetEffects(field, journey.start, trail)) {
        emitter->travelTo(journey.end, journey.duration, journey.ease);
        emitter->leaveFieldAfter(journey.duration);
    }
    executePresetEffects(field, journey.start, startKeys);
    if (journey.end.x != 0 && journey.end.y != 0)
        executePresetEffects(field, journey.end, endKeys, journey.duration);
}

}  // namespace game

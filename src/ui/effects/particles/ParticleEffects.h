#pragma once
#include "ui/effects/particles/ParticleField.h"

#include <unordered_map>

namespace game {

// Names of presets, written in place or taken from a list: {"burst1", "center"}. Use it only as a parameter.
class PresetKeys {
public:
    PresetKeys() = default;
    PresetKeys(const std::initializer_list<rt::Name>& names) : _names(names.begin(), names.size()) {}
    template <class List>
    requires std::convertible_to<const List&, std::span<const rt::Name>> PresetKeys(const List& names)
        : _names(names) {}

    auto begin() const { return _names.begin(); }
    auto end() const { return _names.end(); }

private:
    std::span<const rt::Name> _names;
};

// The presets of content/particles by name, and a few effects that are written in code. Unknown names are
// ignored. A preset may say "like": "anEarlierPreset" and then list only what differs.
class ParticleEffects : public rt::Object {
public:
    static constexpr rt::Name NAME = "ParticleEffects";
    using Emitters = std::vector<rt::Ref<ParticleEmitter>>;
    using Points = std::span<const rt::Point>;

    void parsePresets();  // from the asset "ParticleSystem"; throws a LoadError
    void readPresets(const rt::Value& record);
    bool presetParsed() const { return _presetParsed; }
    std::vector<rt::Name> getPresetKeys() const;
    const std::vector<rt::Name>& textureKeys() const { return _textureKeys; }

    // Call `initField` only for textures that no preset uses, or to reserve room for particles. AsLearned
    // reserves room for as many as earlier levels needed.
    enum class Pool { Empty, AsLearned };
    void initField(ParticleField&, std::optional<PresetKeys> particleTexture = {}, Pool = Pool::Empty);

    // Played once
    void executePresetEffects(ParticleField&, rt::Point, PresetKeys, double delay = 0);
    void executePresetLineEffects(ParticleField&, rt::Point from, rt::Point to, PresetKeys);
    void executePresetAdvanceEffects(ParticleField&, Points path, PresetKeys);
    void executeTinted(ParticleField&, rt::Point, PresetKeys, rt::Color);

    // Running until deactivated
    void activatePresetEffects(ParticleField& field, rt::Point at, PresetKeys keys) {
        createPresetEffects(field, at, keys);
    }
    void activatePresetLineEffects(ParticleField&, rt::Point from, rt::Point to, PresetKeys);
    void activatePresetAdvanceEffects(ParticleField&, Points path, PresetKeys);
    void deactivatePresetEffects(ParticleField&, PresetKeys);
    void deactivatePresetLineEffects(ParticleField&, PresetKeys);
    void deactivatePresetAdvanceEffects(ParticleField&, PresetKeys);

    // Emitters that the caller can stop
    Emitters createPresetEffects(ParticleField&, rt::Point, PresetKeys);  // already in the field
    // These emitters follow the leader, and end when it leaves the display.
    Emitters trail(ParticleField&, rt::DisplayObject& leader, PresetKeys, rt::Point offset = {});
    static void removePresetEffects(const Emitters&);
    rt::Ref<ParticleEmitter> getPresetEmitter(rt::Name) const;
    rt::Ref<ParticleLineEmitter> getPresetLineEmitter(rt::Name) const;
    rt::Ref<ParticleAdvanceEmitter> getPresetAdvanceEmitter(rt::Name) const;

    struct Journey {
        rt::Point start, end;
        double duration;
        rt::Ease ease = rt::ease::QuadOut;
    };
    void staticTrailEmission(ParticleField&, const Journey&, PresetKeys trail, PresetKeys startKeys = {},
                             PresetKeys endKeys = {});

    // Effects written in code
    void transitionSparkEffect(ParticleField&, rt::Point, double delay = 0);
    void brownieBurstEffect(ParticleField&, rt::Point, double delay = 0);
    void magnetBurstEffect(ParticleField&, rt::Point);
    void breakerBurst(ParticleField&, const rt::DisplayObject& sprite);
    void confettiEffect(ParticleField&);  // over the whole stage
    enum class Side { Both, Left, Right };
    void confettiBlast(ParticleField&, double delay, float yRatio, const rt::Rect& area, Side = Side::Both);

private:
    struct Preset {
        ParticleSettings settings;
        rt::Ref<ParticleEmitter> burster;  // is used for every burst at a point
    };

    const Preset* find(rt::Name) const;
    template <class Emitter> rt::Ref<Emitter> emitterOf(rt::Name) const;
    void readPreset(rt::Name, const rt::Value& settings);

    bool _presetParsed = false;
    std::unordered_map<rt::Name, Preset> _presets;
    std::vector<rt::Name> _textureKeys;
};

}  // namespace game

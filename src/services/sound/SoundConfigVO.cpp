#include "services/sound/SoundConfigVO.h"

namespace game {

const rt::FieldList& SoundDef::fields() {
    static const rt::FieldList list{
        {"volume", &SoundDef::volume},   {"frequency", &SoundDef::frequency},
        {"isMusic", &SoundDef::isMusic}, {"looping", &SoundDef::looping},
        {"alias", &SoundDef::alias},     {"randomSounds", &SoundDef::randomSounds},
    };
    return list;
}

const SoundDef* GenericSoundConfig::find(std::string_view id) const {
    const auto definition = definitions.find(id);
    return definition == definitions.end() ? nullptr : &definition->second;
}

void fromValue(const rt::Value& document, SoundConfigVO& config) {
    for (const auto& [id, definition] : document["definitions"].members())
        config.definitions[id] = rt::readRecord<SoundDef>(definition);
}

}  // namespace game

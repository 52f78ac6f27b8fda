#include "features/story/model/NarrativeScene.h"

#include "features/story/model/Chapters.h"

namespace game {
namespace {

using Part = NarrativePart;
using Scene = NarrativeScene;

constexpr std::pair<Scene::Property, Part::Text Part::*> PROPERTIES[] = {
    {Scene::BACKGROUND, &Part::background},
    {Scene::LEFT_CHARACTER_HEAD, &Part::leftCharacterHead},
    {Scene::LEFT_CHARACTER_BODY, &Part::leftCharacterBody},
    {Scene::LEFT_CHARACTER_DIALOGUE, &Part::leftCharacterDialogue},
    {Scene::LEFT_CHARACTER_ANIMATION, &Part::leftCharacterAnimation},
    {Scene::LEFT_CHARACTER_LAYOUT, &Part::leftCharacterLayout},
    {Scene::RIGHT_CHARACTER_HEAD, &Part::rightCharacterHead},
    {Scene::RIGHT_CHARACTER_BODY, &Part::rightCharacterBody},
    {Scene::RIGHT_CHARACTER_DIALOGUE, &Part::rightCharacterDialogue},
    {Scene::RIGHT_CHARACTER_ANIMATION, &Part::rightCharacterAnimation},
    {Scene::RIGHT_CHARACTER_LAYOUT, &Part::rightCharacterLayout},
};

}  // namespace

Part::Text NarrativePart::property(std::string_view name) const {
    for (const auto& [known, member] : PROPERTIES)
        if (known == name) return this->*member;
    return std::nullopt;
}

const rt::FieldList& NarrativePart::fields() {
    static const rt::FieldList list{{"id", &Part::id},
                                    {"background", &Part::background},
                                    {"leftCharacterLayout", &Part::leftCharacterLayout},
                                    {"leftCharacterHead", &Part::leftCharacterHead},
                                    {"leftCharacterBody", &Part::leftCharacterBody},
                                    {"leftCharacterDialogue", &Part::leftCharacterDialogue},
                                    {"leftCharacterAnimation", &Part::leftCharacterAnimation},
                                    {"rightCharacterLayout", &Part::rightCharacterLayout},
                                    {"rightCharacterHead", &Part::rightCharacterHead},
                                    {"rightCharacterBody", &Part::rightCharacterBody},
                                    {"rightCharacterDialogue", &Part::rightCharacterDialogue},
                                    {"rightCharacterAnimation", &Part::rightCharacterAnimation},
                                    {"is_cta", &Part::is_cta},
                                    {"ctaImage", &Part::ctaImage},
                                    {"ctaCost", &Part::ctaCost}};
    return list;
}

const rt::FieldList& NarrativeScene::fields() {
    static const rt::FieldList list{{"id", &Scene::id}, {"parts", &Scene::parts}};
    return list;
}

void NarrativeScene::afterRead(const rt::Value&) {
    for (int index = 0; index < std::ssize(parts); ++index)
        if (Chapters::at(parts, index)->is_cta) ctaIndexes.push_back(index);
}

void NarrativeScene::setCurrentPartId(int index) {
    _currentPartId = Chapters::clamped(index, parts);
}

const NarrativePart* NarrativeScene::currentPart() const {
    return Chapters::at(parts, _currentPartId);
}

const NarrativePart* NarrativeScene::nextPart() const {
    return Chapters::at(parts, _currentPartId + 1);
}

double NarrativeScene::completePercent() const {
    return parts.empty() ? 0 : 100.0 * (_currentPartId + 1) / double(parts.size());
}

Part::Text NarrativeScene::searchAndReturnFirstMatchByProperty(Property property, Search search) const {
    const int first = search == Search::Full ? int(parts.size()) - 1 : _currentPartId;
    for (int index = first; const Part* part = Chapters::at(parts, index); --index)
        if (Part::Text value = part->property(property)) return value;
    return std::nullopt;
}

}  // namespace game

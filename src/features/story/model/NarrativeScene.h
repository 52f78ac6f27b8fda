#pragma once
#include "data/Record.h"

namespace game {

// One beat of the story. If the background, or a character's layout, head or body, is absent, the value of
// the nearest earlier part that has one applies. An empty background ("") hides the picture; if head and body
// are both empty, the character leaves.
struct NarrativePart {
    using Text = std::optional<std::string>;

    int id = 0;
    Text background;
    Text leftCharacterLayout, leftCharacterHead, leftCharacterBody, leftCharacterDialogue;
    Text rightCharacterLayout, rightCharacterHead, rightCharacterBody, rightCharacterDialogue;
    Text leftCharacterAnimation, rightCharacterAnimation;
    bool is_cta = false;  // the reader must pay before this part is shown
    std::string ctaImage;
    int ctaCost = 0;

    Text property(std::string_view name) const;  // `name`: for example NarrativeScene::BACKGROUND
    static const rt::FieldList& fields();
};

enum class Search { FromTheReader, Full };

class NarrativeScene {
public:
    using Property = std::string_view;
    static constexpr Property BACKGROUND = "background";
    static constexpr Property LEFT_CHARACTER_HEAD = "leftCharacterHead";
    static constexpr Property LEFT_CHARACTER_BODY = "leftCharacterBody";
    static constexpr Property LEFT_CHARACTER_DIALOGUE = "leftCharacterDialogue";
    static constexpr Property LEFT_CHARACTER_ANIMATION = "leftCharacterAnimation";
    static constexpr Property LEFT_CHARACTER_LAYOUT = "leftCharacterLayout";
    static constexpr Property RIGHT_CHARACTER_HEAD = "rightCharacterHead";
    static constexpr Property RIGHT_CHARACTER_BODY = "rightCharacterBody";
    static constexpr Property RIGHT_CHARACTER_DIALOGUE = "rightCharacterDialogue";
    static constexpr Property RIGHT_CHARACTER_ANIMATION = "rightCharacterAnimation";
    static constexpr Property RIGHT_CHARACTER_LAYOUT = "rightCharacterLayout";

    int id = 0;
    std::vector<NarrativePart> parts;
    std::vector<int> ctaIndexes;  // indexes of the paid parts

    int currentPartId() const { return _currentPartId; }  // an index, not the `id` of the part
    void setCurrentPartId(int index);
    const NarrativePart* currentPart() const;
    const NarrativePart* nextPart() const;  // null after the last part

    bool isStarted() const { return _currentPartId != 0; }
    bool isComplete() const { return _currentPartId + 1 >= std::ssize(parts); }
    double completePercent() const;
    void reset() { _currentPartId = 0; }
    NarrativePart::Text searchAndReturnFirstMatchByProperty(Property, Search = Search::FromTheReader) const;

    static const rt::FieldList& fields();
    void afterRead(const rt::Value&);

private:
    int _currentPartId = 0;
};

}  // namespace game

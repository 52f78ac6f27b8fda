#pragma once
#include "board/model/GameObject.h"

namespace game {

// With the type "color", the piece becomes a fruit in the colour of the piece that broke it. Any other type
// has no effect here: it is a label for the combination that the piece takes part in, such as "magnet".
class MorphComponent : public AbstractGameObjectComponent {
public:
    static constexpr rt::Name MORPH_COLOR = "color";

    void initializeFromData(GameObject&, const CreateData&) const override;
    void explode(GameObject&, GameObject* source) const override;
};

}  // namespace game

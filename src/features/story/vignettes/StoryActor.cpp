#include "features/story/vignettes/StoryActor.h"

#include "runtime/display/Image.h"
#include "runtime/layout/LayoutElement.h"

namespace game {

static const rt::LayoutClasses::Entry ENTRY{"StoryActor", [](rt::LayoutElement& element) {
                                                return rt::make<StoryActor>(element.take("rig").toString(),
                                                                            element.take("voice").toString());
                                            }};

void StoryActor::build() {
    SkelrigElement::build();
    on(*this, rt::COMPLETE, [this] { listen(); });
    listen();
}

void StoryActor::setMood(std::string_view mood) {
    if (std::exchange(_mood, mood) != mood) listen();
}

void StoryActor::talk() {
    seekAndPlay(rt::Name::of(_mood + "_talk"));
}

const rt::DisplayObject* StoryActor::hand() const {
    const rt::Bone* bone = display() ? display()->getBone("hand_left") : nullptr;
    return bone ? bone->display() : nullptr;
}

}  // namespace game

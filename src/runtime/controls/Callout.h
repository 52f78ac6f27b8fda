#pragma once
#include "runtime/controls/Control.h"

namespace rt {

// A bubble on the popup layer, below the object that it is about or, without room there, above it. A touch
// elsewhere closes it, and so does that object's leaving the stage.
class Callout : public Control {
public:
    static Callout& show(Ref<DisplayObject> content, DisplayObject& origin);

    Callout(Ref<DisplayObject> content, DisplayObject& origin);
    void close() { dispose(); }

protected:
    Size measure() override;
    void arrange(Size) override;

private:
    void follow();

    DisplayObject* _face;
    DisplayObject* _content;
    Weak<DisplayObject> _origin;
};

}  // namespace rt

#pragma once
#include "runtime/clock/Tween.h"
#include "runtime/display/Container.h"

namespace rt {

// The top of a built layout. It knows the stage that the layout was drawn for, and plays the layout's tweens.
class LayoutRoot : public Container {
public:
    static constexpr Size DESIGN_STAGE{750, 1334};

    void setDesignWidth(float);
    float scaleToFit(Size stage) const;

    // Shifts the children so that the frame's corner is 0, 0. From then on, the frame is the layout's bounds.
    void setFrame(const Rect&);
    void trimLeadingSpace();
    Rect boundsUnder(const Matrix&) const override;

    void addTweens(DisplayObject& target, const Value& tweenData);  // throws a LoadError
    // Plays tweens from the start: those with this trigger, or all if `trigger` is empty. `paths`, such as
    // "panel.title", names the objects that move; if `paths` is empty, all do.
    void playTweens(std::string_view trigger = {}, const std::vector<std::string>& paths = {});
    void stopTweens(const std::vector<std::string>& paths = {});  // also puts the objects back

private:
    struct Move {
        enum Kind { To, By, From, FromBy } kind;
        Property property;
        float value;
        float original = 0;
    };
    struct Record {
        Weak<DisplayObject> target;
        Value settings;
        Ease ease;
        std::vector<Move> moves;
        bool started = false;
        Handle running;
    };

    void addTween(DisplayObject& target, const Value& settings);
    void start(Record&);
    void stop(Record&);
    bool isChosen(const Record&, const std::vector<std::string>& paths);
    DisplayObject* atPath(std::string_view path);

    Size _designStage = DESIGN_STAGE;
    std::optional<Size> _frame;
    std::vector<Record> _records;
};

}  // namespace rt

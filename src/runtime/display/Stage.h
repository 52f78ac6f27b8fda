#pragma once
#include "runtime/display/Container.h"

namespace rt {

// The messages of each frame, in this order.
inline constexpr Message<> FRAME_START{"frameStart"};        // poll here; also sent in the background
inline constexpr Message<double> ENTER_FRAME{"enterFrame"};  // after the frame clock, with the seconds passed
inline constexpr Message<> ARRANGE_CONTROLS{"arrangeControls"};  // repeated while a control needs it
inline constexpr Message<> VALIDATE{"validate"};                 // last before drawing; sizes are settled

// Messages sent when something happens. Keys are in runtime/touch/Keyboard.h.
inline constexpr Message<Size> WINDOW_RESIZE{"windowResize"};  // in pixels; answer with setLogicalSize
inline constexpr Message<Size> RESIZE{"resize"};               // the logical size changed
inline constexpr Message<> ACTIVATE{"activate"};
inline constexpr Message<> DEACTIVATE{"deactivate"};  // the window was minimised or is closing
inline constexpr Message<> EXITING{"exiting"};
inline constexpr Message<> LOW_MEMORY{"lowMemory"};
inline constexpr Message<> TEXTURES_RESTORED{"texturesRestored"};  // render textures must be drawn again
inline constexpr Message<std::string> UNCAUGHT_ERROR{"uncaughtError"};

// The root of the display tree. Its logical area is scaled to fit the window and centred in it.
class Stage : public Container {
public:
    explicit Stage(Size windowPixels) : _windowSize(windowPixels), _size(windowPixels) {}

    Size size() const { return _size; }
    float stageWidth() const { return _size.width; }
    float stageHeight() const { return _size.height; }
    void setLogicalSize(Size);  // until this is called, the size follows the window

    Size windowSize() const { return _windowSize; }
    void setWindowSize(Size pixels);
    float pixelsPerUnit() const;
    Matrix toWindow() const;

    Color color() const { return _color; }
    void setColor(Color color) { _color = color; }

    DisplayObject* hitTest(Point) override;  // the stage itself where nothing else is

private:
    void resize(Size);

    Size _windowSize, _size;
    bool _followsWindow = true;
    Color _color = 0;
};

}  // namespace rt

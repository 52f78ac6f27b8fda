#pragma once
#include "runtime/display/FrameClip.h"
#include "services/gs/popup/assets/Button.h"

namespace game::gs::popup {

// A clip that wakes up once: after a while, at the first press, or at once. Asleep it takes presses in its
// hit zone alone, the lower left corner; awake it plays and takes them everywhere. They are its clicks.
class InteractiveImage : public Asset {
public:
    struct Entry {
        static const rt::FieldList& fields();

        std::string url;
        rt::Value id;
        float x = 0, y = 0, activeHeight = 0, inactiveWidth = 0, inactiveHeight = 0;
        std::string activateType;
        double activateTime = 0, deactivateTime = 0;  // ms
        rt::Value deactivateBtn;
    };

    InteractiveImage(Entry, const FileCache&, SystemServices&);

private:
    void build() override;
    void activate();
    void deactivate();
    void click();

    const Entry _entry;
    rt::FrameClip& _clip;
    rt::DisplayObject& _hitZone;
    rt::Ref<Button> _deactivateButton;  // shows while it is awake
    bool _wakesByPress;
    rt::Handle _sleeping;
};

}  // namespace game::gs::popup

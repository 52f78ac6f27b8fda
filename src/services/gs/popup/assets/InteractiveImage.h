#pragma once
#include "runtime/display/FrameClip.h"
#include "services/gs/popup/assets/Button.h"

namespace game::gs::popup {

// A clip that starts once: immediately, after some time, or when the player presses its hit zone in the lower
// left corner. Until then, only the hit zone reacts to presses. While the clip plays, it can be pressed
// everywhere. Each press is reported as a click, except the one that starts the clip.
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
    rt::Ref<Button> _deactivateButton;  // visible while the clip is active
    bool _wakesByPress;
    rt::Handle _sleeping;
};

}  // namespace game::gs::popup

#pragma once
#include "runtime/display/FrameClip.h"
#include "services/gs/popup/assets/Button.h"

namespace game::gs::popup {

// A clip that is activated once: after some time, at the first press, or at once. Before that, only its hit
// zone in the lower left corner reacts to presses. Then the clip plays, and reacts to presses everywhere.
// Presses count as clicks.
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

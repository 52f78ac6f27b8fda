#pragma once
#include "features/events/cascade/CascadeSalesConfig.h"

namespace game {

// The analytics of the sale, which number its cycles and offers from 1.
class CascadeSalesTracking {
public:
    using Text = std::string_view;
    explicit CascadeSalesTracking(const CascadeSalesInstanceVO& instance)
        : _startTime(instance.startTime.value_or(0)) {}

    void trackStart() const;
    void trackUpdate() const;
    void trackEnd() const { trackUpdate(); }
    static void trackPurchase();  // call it before the step to the next offer

    static void trackEventClick();
    static void trackEventShown();
    static void trackPopupClick(Text popupName, Text clickCode);
    static void trackPopupShown(Text popupName);

private:
    rt::Value baseParameters() const;

    rt::Milliseconds _startTime;
};

}  // namespace game

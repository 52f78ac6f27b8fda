#pragma once
#include "features/events/cascade/CascadeSalesConfig.h"

namespace game {

// The analytics of the sale. Positions count from 1.
class CascadeSalesTracking {
public:
    using Text = std::string_view;
    explicit CascadeSalesTracking(const CascadeSalesInstanceVO& instance)
        : _startTime(instance.startTime.value_or(0)) {}

    void trackStart() const;
    void trackUpdate() const;
    void trackEnd() const { trackUpdate(); }
    static void trackPurchase();  // before the player moves on

    static void trackEventClick();
    static void trackEventShown();
    static void trackPopupClick(Text popupName, Text clickCode);
    static void trackPopupShown(Text popupName);

private:
    rt::Value baseParameters() const;

    rt::Milliseconds _startTime;
};

}  // namespace game

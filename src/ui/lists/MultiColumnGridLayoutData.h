#pragma once
#include "runtime/core/EventDispatcher.h"

namespace game {

// The place of one item in a grid. Sends LAYOUT_DATA_CHANGE on every real change.
class MultiColumnGridLayoutData : public rt::EventDispatcher {
public:
    static constexpr rt::Message<> LAYOUT_DATA_CHANGE{"layoutDataChange"};
    static constexpr int SPAN_USE_DEFAULT = -1, OFFSET_USE_DEFAULT = -1;

    // From the function if there is one, else the value for a phone or tablet if set, else the plain value.
    int getSpan() { return _span.resolve(); }
    int getOffset() { return _offset.resolve(); }
    bool forceEndOfRow() const { return _forceEndOfRow; }

    void setSpan(int span) { change(_span.plain, std::max(span, 1)); }
    void setSpanPhone(int span) { change(_span.phone, span); }
    void setSpanTablet(int span) { change(_span.tablet, span); }
    void setSpanFunction(std::function<int()> function) { setFunction(_span, std::move(function)); }
    void setCacheSpanFunctionResult(bool caches) { setCaches(_span, caches); }

    void setOffset(int offset) { change(_offset.plain, std::max(offset, 0)); }
    void setOffsetPhone(int offset) { change(_offset.phone, offset); }
    void setOffsetTablet(int offset) { change(_offset.tablet, offset); }
    void setOffsetFunction(std::function<int()> function) { setFunction(_offset, std::move(function)); }
    void setCacheOffsetFunctionResult(bool caches) { setCaches(_offset, caches); }

    void setForceEndOfRow(bool ends) { change(_forceEndOfRow, ends); }

private:
    struct Columns {
        int plain, phone, tablet;
        std::function<int()> function;
        bool caches = false;
        std::optional<int> cached;

        int resolve();
    };

    template <class T> void change(T& field, T value) {
        if (std::exchange(field, value) != value) send(LAYOUT_DATA_CHANGE);
    }
    void setFunction(Columns&, std::function<int()>);
    void setCaches(Columns&, bool);

    Columns _span{1, SPAN_USE_DEFAULT, SPAN_USE_DEFAULT};
    Columns _offset{0, OFFSET_USE_DEFAULT, OFFSET_USE_DEFAULT};
    bool _forceEndOfRow = false;
};

}  // namespace game

#pragma once
#include "runtime/controls/Control.h"

namespace rt {

// A page. It is initialised when it first reaches the stage; `layout` places its parts, again after every
// resize. It is as large as its navigator, or as the stage if it has none.
class Screen : public Control {
public:
    const std::string& screenID() const { return _screenID; }
    void setScreenID(std::string_view id) { _screenID = id; }

protected:
    void build() override;
    virtual void initialize() {}
    Size measure() final;
    void arrange(Size) final;
    virtual void layout(Size /*box*/) {}  // called only after `initialize`

private:
    std::string _screenID;
    bool _initialized = false;
};

}  // namespace rt

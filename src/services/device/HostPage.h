#pragma once
#include "data/Value.h"
#include "runtime/core/Object.h"

namespace game {

// The web page that contains the game. The game and the page's scripts can call each other.
class HostPage : public rt::Object {
public:
    using Text = std::string_view;
    using Function = std::function<void(const rt::Value& arguments)>;

    static rt::Ref<HostPage> open();  // null unless the game runs in a web page; defined in phone/

    virtual void allowDomain(Text origin) = 0;  // lets scripts from that origin call the game
    virtual void addCallback(Text name, Function) = 0;
    virtual rt::Value call(Text function, const rt::Value& arguments) = 0;
};

}  // namespace game

// STAND-IN
#pragma once
#include "data/Value.h"
#include "runtime/core/Object.h"

namespace game {

// What other players may see of this one stays here.
class SocialDataManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "SocialDataManager";
    const rt::Value& getData() const { return _data; }
    void setData(rt::Value data) { _data = std::move(data); }

private:
    rt::Value _data;
};

}  // namespace game

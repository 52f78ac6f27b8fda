#pragma once
#include "runtime/core/Object.h"

namespace game {

// Slides the mail list in over the hub on request. If a level is being played, it waits for the hub.
class MailSlideout : public rt::Object {
public:
    static constexpr rt::Name NAME = "MailSlideout";

protected:
    void build() override;

private:
    void show();

    rt::Scope _waiting{*this};
};

}  // namespace game

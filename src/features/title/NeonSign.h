#pragma once
#include "runtime/display/Container.h"

namespace game {

// "Juice on the Pier" below the logo. Its frame is always lit; its words flicker now and then.
class NeonSign : public rt::Container {
public:
    explicit NeonSign(std::string textureSuffix) : _suffix(std::move(textureSuffix)) {}

private:
    void build() override;
    void flicker();
    void blink(int word, int steps);

    std::string _suffix;
    std::vector<rt::DisplayObject*> _words;
};

}  // namespace game

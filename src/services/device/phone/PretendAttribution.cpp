// The attribution service. It accepts every call and reports nothing.
#include "services/device/phone/Extension.h"

namespace game {
namespace {

class PretendAttribution : public Extension {
    Functions functions() override {
        return {{"start", does([this](Arguments) { _started = true; })},
                {"isEnabled", [this](Arguments) { return _started; }},
                {"trackEvent", nothing()}};
    }

    bool _started = false;
};

const Extensions::Entry<PretendAttribution> ENTRY{"com.tollgarth.attribution", "attribution", Form::Direct,
                                                  PHONES};

}  // namespace
}  // namespace game

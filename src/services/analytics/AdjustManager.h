#pragma once
#include "services/device/bridge/ExtensionBinding.h"

namespace game {

// The attribution service's extension.
class Adjust : public ExtensionBinding {
public:
    static constexpr rt::Name NAME = "Adjust";

    Adjust() : ExtensionBinding("com.tollgarth.attribution", "Attribution") {}

    void start(const rt::Value& settings) { callDirectly("start", {settings}); }
    bool isEnabled() const { return callDirectly("isEnabled").value.toBool(); }
    void trackEvent(std::string_view token) { callDirectly("trackEvent", {token}); }
};

// Reports a few milestones to the attribution service, once per player, and every real-money purchase.
class AdjustManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "AdjustManager";
    using Token = std::string_view;
    static constexpr Token INSTALL = "_Install", ENTRANCE = "Entrance",
                           TUTORIAL_COMPLETE = "Tutorial_Complete";

    void init();
    void onEntrance() { trackOnce(ENTRANCE); }
    void onTutorialComplete() { trackOnce(TUTORIAL_COMPLETE); }
    void onSocial();

private:
    static void trackOnce(Token);
};

}  // namespace game

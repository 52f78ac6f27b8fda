// STAND-IN
#pragma once
#include "features/hub/IMainMapScreen.h"

#include <array>

namespace game {

// A page whose shop has not opened yet: its keeper says what will be there. The texts are
// "coming_<screen id>_title" and "coming_<screen id>_body".
class ComingPage : public IMainMapScreen {
public:
    struct Look {
        rt::Color top, bottom;
        rt::Name keeper;  // a rig
        std::array<std::string_view, 5> wares;
    };

    std::vector<rt::Name> skeletonsToLoad() const override { return {_look.keeper}; }
    void init() override;
    rt::Ref<rt::DisplayObject> getBackground(float width, float height) override;
    std::string_view getScreenId() const override { return _screenId; }

protected:
    ComingPage(rt::Name name, std::string_view screenId, Look look)
        : IMainMapScreen(name, "coming_page"), _screenId(screenId), _look(look) {}

private:
    void bind(rt::Binder&) override;

    std::string_view _screenId;
    Look _look;
    rt::TextField *_title = nullptr, *_body = nullptr;
    rt::Container *_wares = nullptr, *_keeper = nullptr;
    ContainerButton* _homeButton = nullptr;
};

}  // namespace game

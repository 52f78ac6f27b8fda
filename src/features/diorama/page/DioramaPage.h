#pragma once

#include "features/diorama/flow/CommonStates.h"
#include "features/pages/IMainMapScreen.h"

namespace game {

class DioramaScene;

// What DioramaScreen and DioramaProgressionScreen share: the scene, and in front of it the level's button, a
// counter for stars, the badges and the flying stars. All but the scene are hidden while a finished diorama
// is presented.
class DioramaPage : public IMainMapScreen {
public:
    std::string_view getScreenId() const override;
    void init() override;
    rt::Ref<rt::DisplayObject> getBackground(float width, float height) override;
    void windowResized() override;
    void enabled(bool shown) override;

    void addSceneBehind(const rt::Ref<DioramaScene>&);

protected:
    explicit DioramaPage(rt::Name className) : IMainMapScreen(className, "diorama_screen") {}
    void bind(rt::Binder&) override;

    using Counters = std::vector<rt::Ref<UIBuilderUIElement>>;  // shown in the same place, one at a time
    void addControls(MainMapTopElement&, MainMapBottomElement&, Counters, FlowReport);
    virtual void onShown();
    rt::Value promoPlace() const;
    static bool checkNetworkStatus();

    rt::Ref<DioramaLevelWinState> _levelWinState;
    rt::Ref<BadgesState> _badgesState;
    rt::Ref<DioramaScreenFlow> _flow;

private:
    void fit(DioramaScene&) const;
    rt::Value shareOfPage(rt::Point) const;

    rt::Container *_backgroundContainer = nullptr, *_controls = nullptr;
    rt::DisplayObject *_xPromo = nullptr, *_xPopup = nullptr, *_originalSize = nullptr;
    MainMapTopElement* _topBar = nullptr;
    MainMapBottomElement* _bottomBar = nullptr;
    MainMapLevelButton* _levelButton = nullptr;
    Counters _counters;
    rt::Scope _whileShown{*this};
};

}  // namespace game

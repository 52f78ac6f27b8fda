#pragma once
#include "features/hub/badges/IBadge.h"

namespace game {

class BadgesOrder;

// What differs between the features that the panel can show.
class DioramaExtraEventPanelUtil : public rt::Object {
public:
    void init(std::string_view type);

    static std::string_view getExtraEventPanelLayout(std::string_view type);
    static bool shouldDisappear(std::string_view type);  // whether to hide the panel when its time is over
    bool shouldShowNotification(std::string_view type) const;
    // The badge that handles the panel's tap; null unless the feature is available now.
    static rt::Ref<IBadge> getBadgePressedCallback(const BadgesOrder&, std::string_view type);

private:
    bool _rivalHasCaptured = false;
};

// A wide card at the top of home for one timed feature, which MainMapConfig names. It counts down, and a tap
// does the same as a tap on that feature's badge.
class DioramaExtraEventPanel : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "DioramaExtraEventPanel";
    explicit DioramaExtraEventPanel(const BadgesOrder&);

    static bool isConfigured() { return !featuredType().empty(); }
    bool inited() const { return bool(_badge); }  // true if the featured event is available

private:
    static std::string featuredType();

    void bind(rt::Binder&) override;
    void build() override;
    void showArt();
    void startTimer();
    void onTimerUpdate();
    void setMark(bool shown);

    const std::string _type = featuredType();
    const rt::Ref<DioramaExtraEventPanelUtil> _util = rt::make<DioramaExtraEventPanelUtil>();
    const rt::Ref<IBadge> _badge;
    rt::Scope _timer{*this};

    ContainerButton* _button = nullptr;
    rt::Container* _background = nullptr;
    rt::TextField* _timerText = nullptr;
    rt::DisplayObject *_timerBg = nullptr, *_notification = nullptr;
};

}  // namespace game

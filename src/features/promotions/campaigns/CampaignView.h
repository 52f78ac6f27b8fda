#pragma once
#include "services/gs/popup/Popup.h"

namespace game {

// A campaign on the screen: its popup over a dim layer, or its small badge on the home page. A popup lies
// above everything that is on the screen when it opens. Nothing shows, and nothing blocks the player, until
// the pictures are loaded; if they do not come in time, `failed` is called.
class CampaignView : public rt::Object {
public:
    struct Place {
        rt::Point centre{0.5f, 0.5f};    // middle of a popup, as shares of the home page
        std::optional<rt::Point> badge;  // middle of a badge; if absent, it is in the lower left corner
        float badgeWidth = 0.5f;         // a share of the page's width
    };
    enum class Kind { Popup, Badge };
    static constexpr double LONGEST_WAIT = 3;  // seconds, for pictures

    CampaignView(rt::Ref<gs::Popup> popup, Kind kind, Place place, rt::Action failed)
        : _popup(std::move(popup)), _kind(kind), _place(place), _failed(std::move(failed)) {}

    bool isInView() const { return _layer->parent() && _layer->visible(); }
    void setVisible(bool visible) { _layer->setVisible(visible); }

private:
    void build() override;
    void ending() override;
    void show();
    void layOut();

    const rt::Ref<gs::Popup> _popup;
    const Kind _kind;
    Place _place;
    rt::Action _failed;
    const rt::Ref<rt::Container> _layer = rt::make<rt::Container>();
    rt::DisplayObject* _overlay = nullptr;
    rt::Scope _waiting{*this};
};

}  // namespace game

// The base classes of a collectible's row, which has two faces: a front and a back. A face shows the state at
// its last `init`, which may be called again for another collectible.
#pragma once
#include "features/collections/CollectibleDefs.h"
#include "ui/UIBuilderUIElement.h"

namespace rt {
class TextField;
}

namespace game {

class CollectibleFace : public UIBuilderUIElement {
public:
    static constexpr int SHORTEST_COUNTDOWN = 300;  // seconds; an event that ends sooner is not advertised

protected:
    CollectibleFace(rt::Name name, std::string_view layoutName, std::function<void()> onFlip)
        : UIBuilderUIElement(name, layoutName, Scaling::ToParent), _onFlip(std::move(onFlip)) {}

    void bind(rt::Binder&) override;
    void takeCollectible(std::string_view collectibleId);
    void flip() const;
    void setColourful(bool);
    bool showsCountdown() const { return _event_timer_tab->visible(); }

    CollectibleDef _collectibleDef;  // a copy, with the rewards that this player would get
    Components _comps;

private:
    void startCountdown();

    std::function<void()> _onFlip;
    rt::Image* _collectionBackground = nullptr;
    rt::Container* _event_timer_tab = nullptr;
    rt::TextField* _timerTF = nullptr;
    rt::Scope _countdown{*this};
};

// The picture, the name and the first three components.
class CollectibleRowBase : public CollectibleFace {
public:
    static constexpr std::size_t SLOTS = 3;
    virtual void init(std::string_view collectibleId);

    std::vector<std::string> stillInTheirBoxes;  // components that the player owns and has not seen yet

protected:
    struct Slot {
        rt::Container *container = nullptr, *help = nullptr;
        rt::Image *picture = nullptr, *background = nullptr, *rarityFrame = nullptr;
        rt::TextField* helpText = nullptr;
        std::string defaultHelp;
    };

    using CollectibleFace::CollectibleFace;
    void bind(rt::Binder&) override;
    void build() override;
    bool hasComeOut(const ComponentDef&) const;

    std::array<Slot, SLOTS> _slots;
    rt::Image* _collectible = nullptr;

private:
    void fill(Slot&, const ComponentDef&);
    bool showPicture(rt::Image&, std::string_view name) const;  // false: it is not loaded

    rt::TextField* _titleTF = nullptr;
    rt::Texture _standIn;
};

}  // namespace game

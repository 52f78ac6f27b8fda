#pragma once
#include "runtime/controls/ScrollContainer.h"

namespace game {

// Makes the row for an instance name, and gives the row that name. Returns null for an unknown name.
class IScrollItemFactory {
public:
    virtual ~IScrollItemFactory() = default;
    virtual rt::Ref<rt::DisplayObject> createScrollItem(std::string_view instanceName) = 0;
};

// A list whose rows come from a factory.
class ScrollingContainer : public rt::ScrollContainer {
public:
    explicit ScrollingContainer(std::unique_ptr<IScrollItemFactory> factory,
                                rt::Arrangement arrangement = {rt::Arrangement::Vertical})
        : ScrollContainer(arrangement), _factory(std::move(factory)) {}

    IScrollItemFactory& scrollItemFactory() { return *_factory; }
    rt::DisplayObject* addScrollItem(std::string_view instanceName);  // null for an unknown name
    bool scrolledSinceTouchBegin() const { return _positionAtTouch != scrollPosition().y; }

protected:
    void build() override;

private:
    std::unique_ptr<IScrollItemFactory> _factory;
    std::optional<float> _positionAtTouch;
};

}  // namespace game

#pragma once
#include "runtime/display/Container.h"

namespace game {

// The balloons, arrows and buttons of a tutorial. Commands only record them; "showNarration" and each change
// of the screen build all of them again, on top of the stage.
class UINarrationManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "UINarrationManager";

    // Places the object by a command's "position", "offsetX", ..., within the container or else the stage.
    static void position(rt::DisplayObject&, const rt::Value& data,
                         const rt::DisplayObject* container = nullptr);

    void invalidate();
    void bringToFront();
    void reset();

private:
    using Factory = rt::Ref<rt::DisplayObject> (*)(const rt::Value&);
    enum class Parent { Container, Stage };
    struct Record {
        Factory make;
        rt::Value data;
        Parent parent;
        rt::Ref<rt::DisplayObject> element;
    };

    void build() override;
    void ending() override;
    void showContainer();
    void remove(const rt::Value& id);

    rt::Ref<rt::Container> _container;
    std::optional<rt::Value> _containerData;
    std::vector<Record> _records;
};

}  // namespace game

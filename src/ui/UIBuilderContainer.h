#pragma once
#include "runtime/display/Image.h"
#include "runtime/layout/Binder.h"
#include "runtime/layout/LayoutRoot.h"
#include "runtime/text/TextField.h"
#include "services/Singleton.h"
#include "services/bus/NotificationType.h"
#include "ui/ContainerButton.h"

namespace game {

// The base of popups and of the elements in them. It loads a layout, sets the fields of the derived class to
// the layout's named parts, and offers the few services that nearly all popups need.
class UIBuilderContainer : public rt::Container {
public:
    rt::Name getPopupName() const { return _popupName; }  // for the queue and the analytics
    rt::LayoutRoot* sprite() const { return _sprite; }    // null until the layout is loaded

protected:
    UIBuilderContainer(rt::Name popupName, std::string_view layoutName);

    virtual void bind(rt::Binder&) {}  // an override calls its base first
    bool loadLayout();                 // false if it failed; then a stand-in replaces the layout
    float determineScale() const;      // the scale at which the layout fits the stage

    void playLayoutTweens(std::string_view trigger = {}, const std::vector<std::string>& paths = {}) {
        _sprite->playTweens(trigger, paths);
    }

    // Finds a part by its name, anywhere below `parent`. Throws a LoadError if there is none.
    template <class T = rt::DisplayObject> T& part(const rt::Container& parent, std::string_view name) const {
        T* found = parent.find<T>(name);
        if (!found) refuseMissing(name);
        return *found;
    }

    virtual void trackOpen(std::string_view popupName = {});
    void trackClick(std::string_view click_cd, const rt::Value& extraParams = {},
                    std::string_view popupPrefix = {});

    static std::string localized(std::string_view key);
    static rt::Texture texture(std::string_view name);
    static void playSound(std::string_view name);

    std::string _layoutName;
    rt::LayoutRoot* _sprite = nullptr;

private:
    [[noreturn]] void refuseMissing(std::string_view partName) const;

    rt::Name _popupName;
};

}  // namespace game

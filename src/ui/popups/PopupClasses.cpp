#include "ui/popups/PopupClasses.h"

#include "data/Log.h"

namespace game {

rt::Ref<BaseUIBuilderPopup> makePopupNamed(std::string_view className, const PopupContext& context) {
    if (const PopupClasses::Factory* factory = PopupClasses::find(className)) return (*factory)(context);
    rt::getLogger("Popups").warn("There is no popup class named \"%s\"", std::string(className).c_str());
    return nullptr;
}

}  // namespace game

// Opens a popup by the name of its class, and returns it, or null if there is no such class. `shown` runs
// when the popup has arrived. Popups that are still waiting when a level begins are lost.
#pragma once
#include "ui/popups/PopupClasses.h"

namespace game::NamedPopups {

using Opened = rt::Ref<BaseUIBuilderPopup>;

Opened display(std::string_view className, const PopupContext& = {});
Opened queue(std::string_view className, const PopupContext& = {}, rt::Action shown = nullptr);
Opened queueFirst(std::string_view className, const PopupContext& = {}, rt::Action shown = nullptr);
// Null if such a popup is already waiting or open.
Opened queueOnce(std::string_view className, const PopupContext& = {}, rt::Action shown = nullptr);

}  // namespace game::NamedPopups

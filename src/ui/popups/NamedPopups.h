// Opens a popup by the written name of its class. Each answers with the popup, or with none for a name that
// no class bears. `shown` runs when it has arrived: what waits is lost if a level begins.
#pragma once
#include "ui/popups/PopupClasses.h"

namespace game::NamedPopups {

using Opened = rt::Ref<BaseUIBuilderPopup>;

Opened display(std::string_view className, const PopupContext& = {});
Opened queue(std::string_view className, const PopupContext& = {}, rt::Action shown = nullptr);
Opened queueFirst(std::string_view className, const PopupContext& = {}, rt::Action shown = nullptr);
// Null if one waits or shows already.
Opened queueOnce(std::string_view className, const PopupContext& = {}, rt::Action shown = nullptr);

}  // namespace game::NamedPopups

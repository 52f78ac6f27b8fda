// Opens a popup by the written name of its class. Each answers with the popup, or with none for a name that
// no class bears.
#pragma once
#include "ui/popups/PopupClasses.h"

namespace game::NamedPopups {

using Opened = rt::Ref<BaseUIBuilderPopup>;

Opened display(std::string_view className, const PopupContext& = {});
Opened queue(std::string_view className, const PopupContext& = {});
Opened queueFirst(std::string_view className, const PopupContext& = {});
Opened queueOnce(std::string_view className, const PopupContext& = {});  // none if one waits or shows already

}  // namespace game::NamedPopups

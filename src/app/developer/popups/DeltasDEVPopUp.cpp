#include "app/developer/popups/DeltasDEVPopUp.h"

#include "services/Singleton.h"
#include "services/gs/GS.h"

namespace game {

void DeltasDEVPopUp::build() {
    FormPopup::build();
    setName("DeltasDEVPopUp");
    for (int number = 0; const std::string& label : Singleton::gs().configLabels())
        addText(std::to_string(++number) + ": " + label);
    addButton("Close", [this] { removePopUp(); });
}

}  // namespace game

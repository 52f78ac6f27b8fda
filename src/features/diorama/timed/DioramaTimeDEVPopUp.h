#pragma once
#include "ui/developer/FormPopup.h"

namespace game {

// Starts the downloaded dioramas one after the other, from a given time today and for some minutes each. This
// device keeps that timetable until all dioramas are reset.
class DioramaTimeDEVPopUp : public FormPopup {
public:
    DioramaTimeDEVPopUp() : FormPopup("New Diorama Time", {550, 750}, 250) {}

private:
    void build() override;
    rt::TextInput& addNumber(std::string_view label);
    void save();

    rt::TextInput *_hours = nullptr, *_minutes = nullptr, *_activeMinutes = nullptr;
};

}  // namespace game

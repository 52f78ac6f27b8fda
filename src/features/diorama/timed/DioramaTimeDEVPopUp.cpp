#include "features/diorama/timed/DioramaTimeDEVPopUp.h"

#include "features/diorama/timed/DioramaManager.h"
#include "runtime/clock/TimeSource.h"
#include "services/player/LocalPersist.h"

#include <ctime>

namespace game {
namespace {

// The given time of today. Hours from 24 on belong to the following days.
rt::Milliseconds momentAt(int hours, int minutes) {
    const rt::Milliseconds now = rt::now();
    const std::time_t seconds = now / 1000;
    std::tm local{};
    localtime_r(&seconds, &local);
    local.tm_hour = hours;
    local.tm_min = minutes;
    local.tm_isdst = -1;
    return std::mktime(&local) * 1000 + now % 1000;
}

int numberIn(const rt::TextInput& input) {
    return rt::Value(input.text()).toInt();
}

}  // namespace

void DioramaTimeDEVPopUp::build() {
    FormPopup::build();
    setName("DioramaTimeDEVPopUp");
    _hours = &addNumber("Hours:");
    _minutes = &addNumber("Minutes:");
    _activeMinutes = &addNumber("Active Time Min:");
    addButton("Save Time", [this] { save(); });
    addButton("Close", [this] { removePopUp(); });
}

rt::TextInput& DioramaTimeDEVPopUp::addNumber(std::string_view label) {
    rt::TextInput& input = addInput(label, "0", 120);
    on(input, rt::FOCUS_OUT, [&input] { input.setText(std::to_string(numberIn(input))); });
    return input;
}

void DioramaTimeDEVPopUp::save() {
    Singleton::localPersist().edit([this](LocalData& data) {
        data.dioramas = rt::Value::object({{"startTime", momentAt(numberIn(*_hours), numberIn(*_minutes))},
                                           {"dioramaActiveTime", numberIn(*_activeMinutes)}});
    });
    Singleton::dioramaManager().applyTimetable(DioramaManager::States::Reset);
    removePopUp();
}

}  // namespace game

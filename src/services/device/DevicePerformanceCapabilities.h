#pragma once
#include <cstdint>
#include <string_view>

namespace game {

// How much this device can draw: `Singleton::devicePerformanceCapabilities()`.
struct DevicePerformanceCapabilities {
    bool PARTICLES_ENABLED = true;
    bool BLUR_ENABLED = true;
    bool LOW_MEMORY = false;
    bool DB_FRAME_SKIP = false;  // armatures move only on every second frame

    void setMemoryValue(std::string_view operatingSystem, std::int64_t memoryBytes);
    void setScore(double);
};

}  // namespace game

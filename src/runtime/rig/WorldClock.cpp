#include "runtime/rig/WorldClock.h"

namespace rt {

void WorldClock::add(Armature& armature) {
    if (!contains(armature)) _armatures.emplace_back(armature);
}

void WorldClock::remove(const Armature& armature) {
    for (Weak<Armature>& entry : _armatures)
        if (entry.get() == &armature) entry = nullptr;
}

bool WorldClock::contains(const Armature& armature) const {
    return std::ranges::find(_armatures, &armature, &Weak<Armature>::get) != _armatures.end();
}

// Loops by index, because listeners may add and remove armatures.
void WorldClock::advance(double seconds) {
    std::erase_if(_armatures, [](const Weak<Armature>& entry) { return !entry; });
    for (std::size_t i = 0, count = _armatures.size(); i < count && i < _armatures.size(); ++i)
        if (const Ref<Armature> armature = _armatures[i].lock()) armature->advance(seconds);
}

}  // namespace rt

#include "runtime/layout/Binder.h"

#include "runtime/layout/LayoutRoot.h"

namespace rt {

namespace {

// A layout within the layout is not searched, because it has already bound its own parts.
Container* searchable(const Ref<DisplayObject>& child) {
    return child.as<LayoutRoot>() ? nullptr : dynamic_cast<Container*>(child.get());
}

DisplayObject* findPart(const Container& parent, std::string_view name) {
    for (const Ref<DisplayObject>& child : parent.children()) {
        if (child->name() == name) return child.get();
        const Container* container = searchable(child);
        if (DisplayObject* found = container ? findPart(*container, name) : nullptr) return found;
    }
    return nullptr;
}

}  // namespace

void Binder::fill(Container& root) const {
    std::vector<std::string> faults;
    findUnknownNames(root, faults);
    for (const Field& field : _fields) {
        DisplayObject* part = findPart(root, "_" + field.name);
        if (!part) part = findPart(root, field.name);
        if (field.assign(field.pointer, part)) continue;
        if (part)
            faults.push_back("\"" + part->name() + "\" is of the wrong class");
        else if (field.needed)
            faults.push_back("it has no \"_" + field.name + "\"");
    }
    if (faults.empty()) return;
    std::string message = faults.front();
    for (std::size_t i = 1; i < faults.size(); ++i) message += "; " + faults[i];
    throw LoadError(message);
}

void Binder::findUnknownNames(const Container& parent, std::vector<std::string>& faults) const {
    for (const Ref<DisplayObject>& child : parent.children()) {
        if (child->name().starts_with('_')) {
            const std::string name = child->name().substr(1);
            if (std::ranges::find(_fields, name, &Field::name) == _fields.end()) {
                faults.push_back("Property name not defined: " + name);
            }
        }
        if (const Container* container = searchable(child)) findUnknownNames(*container, faults);
    }
}

std::vector<Ref<DisplayObject>> Binder::fillWithBlanks() const {
    std::vector<Ref<DisplayObject>> blanks;
    for (const Field& field : _fields) {
        const Ref<DisplayObject> blank = field.needed ? field.makeBlank() : nullptr;
        field.assign(field.pointer, blank.get());
        if (!blank) continue;
        blank->setName("_" + field.name);
        blanks.push_back(blank);
    }
    return blanks;
}

}  // namespace rt

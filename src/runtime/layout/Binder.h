#pragma once
#include "runtime/display/Container.h"

namespace rt {

// The list of the parts that a class expects in its layout. The element "_okButton" fills the field
// "okButton"; if there is none, an element "okButton" does. The pointers are valid as long as the tree lives.
class Binder {
public:
    template <class T> void need(std::string_view name, T*& field) { add(name, field, true); }
    template <class T> void maybe(std::string_view name, T*& field) { add(name, field, false); }

    // Throws a LoadError that names every part that is missing, of the wrong class, or unknown.
    void fill(Container& root) const;
    // Makes a blank part for every needed field, for the placeholder that replaces a faulty layout.
    std::vector<Ref<DisplayObject>> fillWithBlanks() const;

private:
    struct Field {
        std::string name;
        bool needed;
        void* pointer;
        bool (*assign)(void* pointer, DisplayObject*);
        Ref<DisplayObject> (*makeBlank)();
    };

    template <class T> void add(std::string_view name, T*& field, bool needed) {
        _fields.push_back({std::string(name), needed, &field, assign<T>, makeBlank<T>});
    }
    template <class T> static bool assign(void* pointer, DisplayObject* part) {
        return (*static_cast<T**>(pointer) = dynamic_cast<T*>(part)) != nullptr;
    }
    template <class T> static Ref<DisplayObject> makeBlank() {
        return make<std::conditional_t<std::is_abstract_v<T>, Container, T>>();
    }
    void findUnknownNames(const Container&, std::vector<std::string>& faults) const;

    std::vector<Field> _fields;
};

}  // namespace rt

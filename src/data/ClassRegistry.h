// Makes objects of classes that documents name. Each family of classes declares its registry once, with the
// signature of its factories:
//
//     using Popups = rt::ClassRegistry<Ref<Popup>(const Value& arguments)>;
//
// each class registers in its own .cpp:
//
//     static const Popups::Entry ENTRY{"RetryPopup", [](const Value&) { return make<RetryPopup>(); }};
//
// and the code that reads the document calls `Popups::create(name, arguments)`.
#pragma once
#include "data/Errors.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace rt {

// `Family` tells apart two registries whose factories look alike.
template <class Signature, class Family = void> class ClassRegistry;

template <class Product, class... Arguments, class Family>
class ClassRegistry<Product(Arguments...), Family> {
public:
    using Factory = std::function<Product(Arguments...)>;

    struct Entry {
        Entry(std::string_view name, Factory factory) {
            if (!factories().emplace(name, std::move(factory)).second)
                broken("Two classes share a name", name);
        }
    };

    static const Factory* find(std::string_view name) {
        const auto found = factories().find(name);
        return found == factories().end() ? nullptr : &found->second;
    }

    static bool contains(std::string_view name) { return find(name) != nullptr; }

    // Throws a LoadError for a name that is not registered.
    static Product create(std::string_view name, Arguments... arguments) {
        const Factory* factory = find(name);
        if (!factory) throw LoadError("There is no class named \"" + std::string(name) + "\"");
        return (*factory)(std::forward<Arguments>(arguments)...);
    }

    static std::vector<std::string_view> names() {
        std::vector<std::string_view> sorted;
        for (const auto& [name, factory] : factories()) sorted.push_back(name);
        return sorted;
    }

private:
    static auto& factories() {
        static std::map<std::string, Factory, std::less<>> all;
        return all;
    }
};

}  // namespace rt

#pragma once
#include "data/Value.h"

#include <any>
#include <functional>
#include <map>
#include <optional>
#include <set>

namespace server {

// The packed files of content/server/. Only files that existed at the start can be read, whatever path a
// caller sends.
class Content {
public:
    explicit Content(std::string folder = {});

    const std::set<std::string>& paths() const { return _paths; }
    std::optional<std::string> file(const std::string& path) const;

    const rt::Value& document(const std::string& name);  // <name>.json; absent if there is none
    void setDocument(const std::string& name, rt::Value);
    void forgetDocuments();  // as if no .json had been packed
    void forgetDerived() { _derived.clear(); }

    // Calls `make` and caches its result until `key` or a document changes, or another process writes to the
    // database. When this process writes, code that caches records must update its copies itself.
    template <class T>
    const T& derived(const std::string& name, std::string_view key, const std::function<T()>& make) {
        Derived& kept = _derived[name];
        if (!kept.result.has_value() || kept.key != key) kept = {std::string(key), make()};
        return std::any_cast<const T&>(kept.result);
    }

private:
    struct Derived {
        std::string key;
        std::any result;
    };

    std::string _folder;
    std::set<std::string> _paths;
    std::map<std::string, rt::Value> _documents;
    std::map<std::string, Derived> _derived;
};

}  // namespace server

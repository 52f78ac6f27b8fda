#pragma once
#include "data/Value.h"

#include <functional>
#include <vector>

namespace game {

// Reads and writes the player's state below one root. It keeps no copy, and reading never writes.
//
// A path is a text with dots, "12.score", or a list of keys, {levelId, "score"}. Ids from outside go into a
// list, since they may hold dots themselves.
class StateMapper {
public:
    class Path {
    public:
        Path(std::string_view dotted);
        Path(const char* dotted) : Path(std::string_view(dotted)) {}
        Path(const std::string& dotted) : Path(std::string_view(dotted)) {}
        Path(rt::Value::Keys keys) : _keys(keys) {}

    private:
        friend class StateMapper;
        std::vector<std::string_view> _keys;
    };

    explicit StateMapper(std::string_view rootPath = {}) : _rootPath(rootPath) {}

    rt::Value get(const Path&, const rt::Value& defaultValue = {}) const;   // a stored null is not absent
    rt::Value getOrSetDefault(const Path&, const rt::Value& defaultValue);  // never creates the root

    // Replaces values on the path that are not objects.
    void set(const Path&, rt::Value);
    void edit(const Path&, const std::function<void(rt::Value&)>& change);
    void increment(const Path&, int amount = 1);

    rt::Value getRootObject() const;

    // The whole state cannot be replaced: without a root these do nothing.
    void setRootObject(rt::Value);
    void clear() { setRootObject(rt::Value::object()); }

private:
    std::vector<std::string_view> fromTop(const Path&) const;

    std::string _rootPath;
};

}  // namespace game

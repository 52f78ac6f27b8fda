#pragma once
#include "data/Value.h"

#include <functional>
#include <vector>

namespace game {

// Reads and writes a branch of the player's state. It keeps no copy, and reading never changes anything.
//
// A path is a text with dots, "12.score", or a list of keys, {levelId, "score"}. Use a list for ids from
// outside, because they may contain dots.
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

    // Returns the default if nothing is saved at the path. A saved null is returned as null.
    rt::Value get(const Path&, const rt::Value& defaultValue = {}) const;
    // Like `get`, but also saves the default, if the mapper's branch exists.
    rt::Value getOrSetDefault(const Path&, const rt::Value& defaultValue);

    // If there are values on the path that are not objects, they are replaced.
    void set(const Path&, rt::Value);
    void edit(const Path&, const std::function<void(rt::Value&)>& change);
    void increment(const Path&, int amount = 1);

    rt::Value getRootObject() const;

    // These do nothing for a mapper without a root, because the whole state cannot be replaced.
    void setRootObject(rt::Value);
    void clear() { setRootObject(rt::Value::object()); }

private:
    std::vector<std::string_view> fromTop(const Path&) const;

    std::string _rootPath;
};

}  // namespace game

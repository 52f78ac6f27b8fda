#pragma once
#include "data/Value.h"

#include <map>
#include <optional>
#include <set>

namespace server {

// What content/server/ holds, as packed. Only files that were there at the start can be read, whatever a
// caller's path says.
class Content {
public:
    explicit Content(std::string folder = {});

    const std::set<std::string>& paths() const { return _paths; }
    std::optional<std::string> file(const std::string& path) const;

    const rt::Value& document(const std::string& name);  // <name>.json; absent if there is none
    void setDocument(const std::string& name, rt::Value document) { _documents[name] = std::move(document); }
    void forgetDocuments();  // as if no .json had been packed

private:
    std::string _folder;
    std::set<std::string> _paths;
    std::map<std::string, rt::Value> _documents;
};

}  // namespace server

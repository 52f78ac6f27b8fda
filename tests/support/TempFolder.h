#pragma once
#include <string>
#include <string_view>

namespace test {

// An empty folder, which the destructor deletes with all that it holds.
class TempFolder {
public:
    TempFolder();
    TempFolder(const TempFolder&) = delete;
    ~TempFolder();

    const std::string& path() const { return _path; }
    std::string operator/(std::string_view name) const { return _path + "/" + std::string(name); }

private:
    std::string _path;
};

}  // namespace test

#pragma once
#include <string>
#include <string_view>

namespace test {

// An empty folder that is deleted, with all that it holds, when the test ends.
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

/*
 * Lets mkdtemp write a unique name over the X's in _path, and ignores errors when deleting the
 * folder.
 */
#include "support/TempFolder.h"

#include <cstdlib>
#include <filesystem>

namespace test {

TempFolder::TempFolder() : _path(std::filesystem::temp_directory_path() / "hollowmere-XXXXXX") {
    if (!mkdtemp(_path.data())) throw std::runtime_error("cannot make " + _path);
}

TempFolder::~TempFolder() {
    std::error_code ignored;
    std::filesystem::remove_all(_path, ignored);
}

}  // namespace test

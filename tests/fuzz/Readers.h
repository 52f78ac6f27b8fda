// Everything that reads bytes from outside, with good examples to start from. Whatever the bytes, a reader
// may only succeed, log, or throw an rt::LoadError. All of them need a test::Ground.
#pragma once
#include <span>
#include <string>
#include <vector>

namespace fuzz {

enum class Form { Bytes, Json, Xml };

struct Reader {
    const char* name;
    Form form;
    std::vector<std::string> (*examples)();
    void (*use)(const std::string& bytes);  // reads them, and then works with what it read

    bool accepts(const std::string& bytes) const;
};

std::span<const Reader> readers();

std::vector<std::string> filesIn(const std::string& folder, std::string_view ending = "");

}  // namespace fuzz

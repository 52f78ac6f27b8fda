#pragma once
#include "data/Random.h"
#include "data/Value.h"
#include "fuzz/Readers.h"

namespace fuzz {

// Spoils good examples. Documents get wrong contents but stay well-formed, so that they reach the code behind
// the parser.
class Mutator {
public:
    Mutator(const Reader&, std::uint64_t seed);

    std::string next();
    void keep(const std::string& input);  // adds an example
    std::size_t examples() const { return _examples.size(); }

private:
    void spoilBytes(std::string&);
    void spoilAttribute(std::string& xml);
    rt::Value spoiled(const rt::Value&);
    rt::Value somePartOf(const rt::Value&);
    rt::Value oddValue();

    Form _form;
    std::vector<std::string> _examples;
    std::vector<rt::Value> _documents;
    rt::Random _random;
};

}  // namespace fuzz

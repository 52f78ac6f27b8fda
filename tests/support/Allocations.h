#pragma once

namespace test {

// Counts how often this thread asks for memory, from the moment that it is made.
class Allocations {
public:
    Allocations();

    long count() const;

private:
    long _before;
};

}  // namespace test

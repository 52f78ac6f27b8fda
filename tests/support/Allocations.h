#pragma once

namespace test {

// Counts how often this thread has allocated memory since this object was made.
class Allocations {
public:
    Allocations();

    long count() const;

private:
    long _before;
};

}  // namespace test

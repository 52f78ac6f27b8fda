#include "data/Errors.h"

#include <cstdlib>
#include <gmock/gmock.h>

int main(int argc, char** argv) {
    setenv("LIBGL_ALWAYS_SOFTWARE", "1", 0);  // the same pixels on every machine, whatever its graphics card
    testing::InitGoogleMock(&argc, argv);
    rt::onBrokenPromise(rt::BrokenPromisePolicy::Abort);
    return RUN_ALL_TESTS();
}

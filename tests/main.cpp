#include "data/Errors.h"

#include <gmock/gmock.h>

int main(int argc, char** argv) {
    testing::InitGoogleMock(&argc, argv);
    rt::onBrokenPromise(rt::BrokenPromisePolicy::Abort);
    return RUN_ALL_TESTS();
}

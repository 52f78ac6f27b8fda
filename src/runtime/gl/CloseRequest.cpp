#include "runtime/gl/CloseRequest.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"

namespace rt {

void requestClose() {
    Event event{.name = CLOSING.name, .target = &runtime().stage()};
    runtime().stage().dispatch(event);
    if (!event.stopped) runtime().quit();
}

}  // namespace rt

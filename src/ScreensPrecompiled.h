// What most screens need, in addition to Precompiled.h. Files still include what they use. A change to one of
// these headers compiles all screens again, so leave out what changes often.
#include "Precompiled.h"

#include "data/ClassRegistry.h"
#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/controls/TextInput.h"
#include "runtime/display/Image.h"
#include "services/ServicesManager.h"
#include "services/Singleton.h"
#include "services/analytics/TrackingManager.h"
#include "services/assets/AssetManager.h"
#include "services/bus/NotificationType.h"
#include "services/config/BootstrapConfig.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "ui/ContainerButton.h"
#include "ui/popups/UIBuilderPopup.h"

#include <deque>
#include <ranges>

// Which players may be shown adverts. Our adverts are the town's own posters, so no player needs to opt out.
#include "server/Service.h"

namespace server {

static const Route OPT_OUT{"GET", "v1/honeypot", [](Call&) {
                               return Response::json(Value::object({{"showAds", true}}));
                           }};

}  // namespace server

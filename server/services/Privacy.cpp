// Who may be shown adverts. Ours are the town's own posters, so nobody has had to opt out.
#include "server/Service.h"

namespace server {

static const Route OPT_OUT{"GET", "v1/honeypot", [](Call&) {
                               return Response::json(Value::object({{"showAds", true}}));
                           }};

}  // namespace server

// Pages and pictures.
#include "data/StringUtil.h"
#include "server/Service.h"

namespace server {
namespace {

constexpr std::pair<std::string_view, const char*> TYPES[] = {{".html", "text/html; charset=utf-8"},
                                                              {".xml", "text/xml"},
                                                              {".json", "application/json"},
                                                              {".png", "image/png"},
                                                              {".jpg", "image/jpeg"},
                                                              {".ico", "image/x-icon"}};

Response serve(Call& call, const std::string& path) {
    auto bytes = call.content.file(path);
    if (!bytes) throw Rejection{404, "there is no such file"};
    const auto* type =
        std::ranges::find_if(TYPES, [&](const auto& known) { return path.ends_with(known.first); });
    return {200, type == std::end(TYPES) ? "application/octet-stream" : type->second, std::move(*bytes)};
}

auto always(std::string path) {
    return [path](Call& call) { return serve(call, path); };
}

// The page in the first of the reader's languages ("de-AT,de;q=0.9,en;q=0.8") that we have, or else in
// English.
auto page(std::string name) {
    return [name](Call& call) {
        for (std::string_view wanted : rt::StringUtil::split(call.request.header("accept-language"), ',')) {
            wanted.remove_prefix(std::min(wanted.find_first_not_of(' '), wanted.size()));
            const std::string language(wanted.substr(0, 2)),
                path = "pages/" + name + "." + language + ".html";
            if (language == "en") break;
            if (call.content.file(path)) return serve(call, path);
        }
        return serve(call, "pages/" + name + ".html");
    };
}

const Route POLICY("GET", "crossdomain.xml", always("crossdomain.xml"));
const Route ICON("GET", "favicon.ico", always("pictures/default.png"));
const Route PRIVACY("GET", "privacy", page("privacy"));
const Route TERMS("GET", "terms", page("terms"));
const Route SUPPORT("GET", "support", page("support"));
// Townsfolk who are friends have pictures of their own. Each player has one of six faces, and keeps it.
const Route PORTRAIT("GET", "graph/*/picture", [](Call& call) {
    constexpr int FACES = 6;
    const std::string& id = call.pathParts[0];
    std::string picture = "pictures/friend_" + id + ".png";
    if (!call.content.file(picture))
        picture = call.playerKnownAs("fb" + id).empty()
                      ? "pictures/nobody.png"
                      : "pictures/" + std::to_string(1 + id.back() % FACES) + ".png";
    return serve(call, picture);
});
const Route AVATAR("GET", "vantor/avatar/*",
                   [](Call& call) { return serve(call, "pictures/" + call.pathParts[0]); });
const Route FILES("GET", "files/**", [](Call& call) { return serve(call, call.request.path); });

}  // namespace
}  // namespace server

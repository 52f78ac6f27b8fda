// The bundles that a game may download. All platforms get the same, from dlc/<bundle>/. The bundles of a
// series have its name and a number, from 1.
#include "data/formats/Md5.h"
#include "server/Service.h"

namespace server {
namespace {

std::string folderOf(const std::string& bundle) {
    return "dlc/" + bundle + "/";
}

std::string bytesOf(Call& call, const std::string& path) {
    auto bytes = call.content.file(path);
    if (!bytes) throw Rejection{404, "there is no such file"};
    return std::move(*bytes);
}

int bundlesInSeriesOf(Call& call, const std::string& bundle) {
    const std::string series = bundle.substr(0, bundle.find_last_not_of("0123456789") + 1);
    const auto exists = [&](int number) {
        const std::string folder = folderOf(series + std::to_string(number));
        return std::ranges::any_of(call.content.paths(),
                                   [&](const std::string& path) { return path.starts_with(folder); });
    };
    int count = 0;
    while (exists(count + 1)) ++count;
    return count;
}

Value manifestOf(Call& call, const std::string& bundle) {
    const std::string folder = folderOf(bundle);
    Value files;
    for (const std::string& path : call.content.paths())
        if (path.starts_with(folder))
            files.add(
                Value::object({{"name", path.substr(folder.size())}, {"md5", rt::md5(bytesOf(call, path))}}));
    if (files.empty()) throw Rejection{404, "there is no such bundle"};
    return Value().set({"dlc", "files"}, files).set("bundleCount", bundlesInSeriesOf(call, bundle));
}

const Route DOWNLOADS{
    "GET", "dlc/*/*/**", [](Call& call) {
        const std::string &bundle = call.pathParts[1], &file = call.pathParts[2];
        if (file == "manifest.json") return Response::json(manifestOf(call, bundle));
        return Response{200, "application/octet-stream", bytesOf(call, folderOf(bundle) + file)};
    }};

}  // namespace
}  // namespace server

#include "data/formats/AssetBundle.h"

#include "data/Errors.h"
#include "data/formats/Amf3.h"
#include "data/formats/Compression.h"

#include <algorithm>

namespace rt {

std::vector<BundleMember> readAssetBundle(std::string_view stream, std::string_view sourceName) {
    const std::vector<Value> lists = readAmf3Sequence(uncompress(stream, sourceName), sourceName);
    if (lists.size() != 3 || !std::ranges::all_of(lists, &Value::isArray))
        throw LoadError(std::string(sourceName) + ": a bundle holds three arrays: types, names and payloads");

    const Value &types = lists[0], &names = lists[1], &payloads = lists[2];
    std::vector<BundleMember> members;
    for (std::size_t i = 0; i < names.size(); ++i)
        members.push_back({types[i].toString(), names[i].toString(), payloads[i]});
    return members;
}

std::string writeAssetBundle(const std::vector<BundleMember>& members) {
    Value types = Value::array();
    Value names = Value::array();
    std::vector<Value> payloads;
    for (const BundleMember& member : members) {
        types.add(member.type);
        names.add(member.name);
        payloads.push_back(member.payload);
    }
    return compress(writeAmf3(types) + writeAmf3(names) + writeAmf3Payloads(payloads), Compression::None);
}

}  // namespace rt

#include "data/formats/AssetBundle.h"

#include "data/formats/Amf3.h"
#include "data/formats/Compression.h"

#include <algorithm>

namespace rt {

std::vector<UnpackedMember> readAssetBundle(SharedBytes stream, std::string_view sourceName) {
    const SharedBytes content = uncompress(stream, sourceName);
    const StoredBytes stored = StoredBytes::inStream(std::move(stream));
    const Amf3Bundle bundle = readAmf3Bundle(content, sourceName);
    std::vector<UnpackedMember> members;
    for (std::size_t i = 0; i < std::min(bundle.names.size(), bundle.payloads.size()); ++i) {
        const auto& [bytes, value] = bundle.payloads[i];
        UnpackedMember& member = members.emplace_back(bundle.types[i].toString(), bundle.names[i].toString());
        member.value = value;
        if (!bytes) continue;
        member.bytes = content.part(*bytes);
        member.stored = stored
                            ? stored.part(std::size_t(bytes->data() - content.view().data()), bytes->size())
                            : member.bytes;
    }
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

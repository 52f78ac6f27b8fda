#include "rigs/PoseBook.h"

#include "runtime/display/Geometry.h"

namespace pack {
namespace {

constexpr std::string_view EVERYBODY = "everybody";

struct TrackKind {
    std::string_view letter;
    rt::PoseChannel channel;
    std::size_t numbers;  // how many numbers a key has, including its time
};
constexpr TrackKind TRACK_KINDS[] = {
    {"r", rt::PoseChannel::Rotation, 2},
    {"o", rt::PoseChannel::Offset, 3},
    {"s", rt::PoseChannel::Scale, 3},
    {"a", rt::PoseChannel::Alpha, 2},
};

// A bone without tracks of its own uses those of its group: "eyes_open" uses the tracks of "eyes".
constexpr std::string_view GROUP_TRACKS[] = {"eyes",       "mouth",  "brows", "hand_left",
                                             "hand_right", "dangle", "juice"};

void checkKeys(const Source& source, const std::string& bone, const TrackKind& kind, const rt::Value& keys) {
    double time = 0;
    for (const rt::Value& key : keys.elements()) {
        if (!key[kind.numbers - 1].isNumber() || key.size() > kind.numbers + 1)
            source.failAtKey(bone,
                             "needs " + std::to_string(kind.numbers) + " numbers in each key of a track");
        if (key[0].toDouble() < std::exchange(time, key[0].toDouble()))
            source.failAtKey(bone, "has keys out of the order of their times");
        const rt::Value& ease = key[kind.numbers];
        if (!ease.isAbsent() && !rt::ease::named(ease.text()))
            source.failAtKey(ease.toString(), "is no ease");
    }
}

void checkPoses(const Source& source, const rt::Value& poses) {
    for (const auto& [name, pose] : poses.members()) {
        for (const auto& [bone, tracks] : pose["bones"].members()) {
            for (const auto& [letter, keys] : tracks.members()) {
                const auto kind = std::ranges::find(TRACK_KINDS, letter, &TrackKind::letter);
                if (kind == std::end(TRACK_KINDS))
                    source.failAtKey(letter, "is no track; there are r, o, s and a");
                checkKeys(source, bone, *kind, keys);
            }
        }
    }
}

const rt::Value& tracksOf(const rt::Value& bones, std::string_view bone) {
    if (bones.has(bone)) return bones[bone];
    for (const std::string_view group : GROUP_TRACKS)
        if (bone.starts_with(group)) return bones[group];
    return bones[bone];
}

std::vector<rt::PoseKey> readKeys(const TrackKind& kind, const rt::Value& keys) {
    std::vector<rt::PoseKey> result;
    for (const rt::Value& written : keys.elements()) {
        rt::PoseKey key{written[0].toFloat(), written[1].toFloat()};
        if (kind.numbers > 2) key.y = written[2].toFloat();
        if (kind.channel == rt::PoseChannel::Rotation) key.x = rt::radians(key.x);
        if (written[kind.numbers].isText()) key.easeName = rt::Name::of(written[kind.numbers].text());
        result.push_back(key);
    }
    return result;
}

std::vector<rt::PoseCue> readCues(const rt::Value& show, const std::vector<rt::BoneData>& bones) {
    std::vector<rt::PoseCue> cues;
    for (const rt::Value& moment : show.elements())
        for (const rt::Value& part : moment.elements())
            for (int bone = 0; bone < std::ssize(bones); ++bone)
                if (part.text() == std::string_view(bones[bone].name))
                    cues.push_back({moment[0].toFloat(), bone});
    return cues;
}

}  // namespace

PoseBook::PoseBook(const std::vector<Source>& sources) {
    for (const Source& source : sources) {
        const rt::Value document = source.jsonObject();
        for (const auto& [set, poses] : document["sets"].members()) {
            checkPoses(source, poses);
            for (const auto& [name, pose] : poses.members()) {
                if (_sets[set].has(name)) source.failAtKey(name, "is a pose of this set already");
                _sets.set({set, name}, pose);
            }
        }
        for (const auto& [figure, entry] : document["cast"].members()) {
            checkPoses(source, entry["tune"]);
            _cast.set(figure, entry);
        }
    }
}

rt::Value PoseBook::describe(const std::string& figure, std::string_view name) const {
    const rt::Value& ofBuild = _sets[_cast[figure]["set"].text()][name];
    rt::Value pose = ofBuild.isAbsent() ? _sets[EVERYBODY][name] : ofBuild;
    const rt::Value& tune = _cast[figure]["tune"][name];
    for (const auto& [key, value] : tune.members())
        if (key != "bones") pose.set(key, value);
    for (const auto& [bone, tracks] : tune["bones"].members())
        for (const auto& [letter, keys] : tracks.members()) pose.set({"bones", bone, letter}, keys);
    return pose;
}

std::optional<rt::Pose> PoseBook::find(const std::string& figure, std::string_view name,
                                       const std::vector<rt::BoneData>& bones) const {
    const rt::Value written = describe(figure, name);
    if (written.isAbsent()) return std::nullopt;

    rt::Pose pose{written["time"].toFloat(), written["loop"].toBool(), {}, readCues(written["show"], bones)};
    for (int bone = 0; bone < std::ssize(bones); ++bone) {
        const rt::Value& tracks = tracksOf(written["bones"], bones[bone].name);
        for (const TrackKind& kind : TRACK_KINDS)
            if (!tracks[kind.letter].empty())
                pose.tracks.push_back({bone, kind.channel, readKeys(kind, tracks[kind.letter])});
    }
    return pose;
}

}  // namespace pack

#include "services/gs/popup/assets/Image.h"

#include "services/gs/core/APIError.h"
#include "services/gs/popup/assets/PhasedMoviq.h"

namespace game::gs::popup {

const Clip& fileFor(const std::string& url, const FileCache& files) {
    const auto file = files.find(url);
    if (file == files.end()) throw APIError("Mising file for url " + url);
    return file->second;
}

const rt::FieldList& Image::Entry::fields() {
    static const rt::FieldList list{
        {"url", &Entry::url}, {"x", &Entry::x}, {"y", &Entry::y}, {"moviq", &Entry::moviq}};
    return list;
}

Image::Image(Entry entry, const FileCache& files, SystemServices& system) {
    const auto& [url, x, y, settings] = entry;
    if (url.empty()) throw APIError("Missing url for image asset");
    const Clip& clip = fileFor(url, files);
    if (!clip.moves())
        add<rt::Image>(clip.frames.front());
    else if (isClipFile(url) && settings["phases"].toBool())
        _player = &add<PhasedMoviq>(clip, settings["phases"], url, system);
    else if (isClipFile(url))
        _player = &add<Moviq>(clip, settings, system);
    else
        add<rt::FrameClip>(clip.frames, clip.fps).play();
    setPosition(stageLength(x), stageLength(y));
}

void Image::build() {
    Asset::build();
    if (_player) on(*_player, rt::COMPLETE, [this] { send(rt::COMPLETE); });
}

}  // namespace game::gs::popup

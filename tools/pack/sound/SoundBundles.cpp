// Packs content/sounds and content/music into bundles, one for each file in a scene's folder. The files
// directly in content/sounds hold the instruments and phrases that all sounds share.
#include "Recipes.h"
#include "Steps.h"
#include "core/Job.h"
#include "core/Parallel.h"
#include "data/formats/AssetBundle.h"
#include "sound/Mp3.h"

#include <deque>

namespace pack {
namespace {

std::string bundleOf(Job& job, const Source& source, const std::vector<Source>& shared) {
    std::deque<std::vector<ScriptBlock>> scripts;
    Library library;
    for (const Source& each : shared) library.add(each, scripts.emplace_back(readScript(each)));
    library.add(source, scripts.emplace_back(readScript(source)));

    std::vector<std::pair<std::string, Score>> sounds;
    bool allAreRight = true;
    for (const ScriptBlock& block : scripts.back())
        if (block.kind == "sound")
            allAreRight &= job.attempt([&] { sounds.emplace_back(block.name, library.scoreOf(block)); });
    if (!allAreRight) Job::giveUp();

    std::vector<std::string> recordings(sounds.size());
    inParallel(sounds.size(), [&](std::size_t i) {
        const Score& score = sounds[i].second;
        recordings[i] = job.cache().get(Digest(SOUND_RECIPE).add(score.digest()), [&] {
            return score.loopSeconds > 0 ? encodeLoop(record(score)) : encodeMp3(record(score));
        });
    });
    std::vector<rt::BundleMember> members;
    for (std::size_t i = 0; i < sounds.size(); ++i)
        members.push_back({"mp3", sounds[i].first, recordings[i]});
    return rt::writeAssetBundle(members);
}

void claimIds(UniqueNames& ids, const Source& source) {
    for (const ScriptBlock& block : readScript(source))
        if (block.kind == "sound") ids.claim(block.name, source, block.line);
}

}  // namespace

void packSounds(Job& job) {
    std::vector<Source> shared, inScenes;
    for (const char* folder : {"sounds", "music"})
        for (Source& source : job.sources(folder, ".sound"))
            (source.scene.empty() ? shared : inScenes).push_back(std::move(source));

    UniqueNames ids, fileNames;
    job.forEach(inScenes, [&](const Source& source) {
        fileNames.claim(source.scene + "/" + source.name(), source);
        claimIds(ids, source);
    });
    const Digest sharedDigest = digestOf(shared);
    inParallel(inScenes.size(), [&](std::size_t i) {
        const Source& source = inScenes[i];
        const std::string path = "zlib/sounds-" + source.scene + "-" + source.name() + ".zlib";
        job.make(path, Digest(source.text).add(sharedDigest), [&] {
            return PackedFiles{{path, bundleOf(job, source, shared)}};
        });
    });
}

}  // namespace pack

// Packs content/rigs into skeleton files and their sheets.
#include "rigs/Rigs.h"

#include "Steps.h"
#include "art/Embedding.h"
#include "art/Pages.h"
#include "core/Parallel.h"
#include "data/Errors.h"
#include "data/formats/Amf3.h"
#include "data/formats/Compression.h"
#include "data/formats/Json.h"
#include "rigs/ArmatureBuilder.h"

namespace pack {
namespace {

constexpr const char* RIG_LIST = "rigs/rigs.json";
constexpr const char* FRONT_SUFFIX = "_front";

// Rigs of the same figures share a sheet.
std::string sheetOf(const rt::Value& rig) {
    std::string sheet = "rig";
    for (const rt::Value& figure : rig["figures"].elements()) sheet += "_" + figure.toString();
    return sheet;
}

std::vector<Source> sourcesNamed(const Job& job, const Source& list, const rt::Value& names,
                                 const std::string& folder, const std::string& extension) {
    std::vector<Source> sources;
    for (const rt::Value& name : names.elements()) {
        const auto source = job.source(folder + "/" + name.toString() + extension);
        if (!source) list.failAtKey(name.toString(), "is no file of " + folder);
        sources.push_back(*source);
    }
    return sources;
}

PackedFiles makeSheet(const Job& job, const std::string& sheet, const std::vector<Source>& figures) {
    std::vector<Sprite> sprites;
    for (const Source& figure : figures)
        std::ranges::move(Figure(figure).render(job, sheet), std::back_inserter(sprites));

    PackedFiles files = makePages(sheet, sprites, PageNames::Plain);
    if (files.size() > 2) figures.front().fail(1, "its parts do not fit on one texture page");
    return files;
}

// Reads the skeleton back, to find whatever the game would refuse.
PackedFile skeletonFile(const Source& list, const std::string& file, const rt::ArmatureData& armature) {
    const rt::Value skeleton = rt::writeRecord(rt::SkeletonData{{armature}});
    try {
        rt::readRecord<rt::SkeletonData>(skeleton);
    } catch (const rt::LoadError& error) {
        list.failAtKey(armature.name, std::string("cannot be played: ") + error.what());
    }
    return {"animations/" + file + ".zobj", rt::compress(rt::writeAmf3(skeleton))};
}

void packSkeleton(Job& job, const Source& list, const std::string& name, const rt::Value& rig,
                  const std::vector<Source>& poses) {
    const auto figures = sourcesNamed(job, list, rig["figures"], "rigs/figures", ".svg");
    const auto tables = sourcesNamed(job, list, rig["states"], "rigs/states", ".json");
    if (figures.empty()) list.failAtKey(name, "needs a figure");

    const Digest digest =
        Digest(rt::toJson(rig)).add(digestOf(figures)).add(digestOf(tables)).add(digestOf(poses));
    job.make("rigs/" + name, digest, [&] {
        const PoseBook book(poses);
        ArmatureBuilder body(name, book);
        for (const Source& figure : figures) body.addFigure(Figure(figure), sheetOf(rig));
        body.place(rig["scale"].toFloat(1), rig["offset"][0].toFloat(), rig["offset"][1].toFloat());
        body.addAnchors(rig["anchors"]);
        for (const Source& table : tables) body.addStates(table);
        PackedFiles files{skeletonFile(list, rig["file"].toString(name), body.data())};
        if (!rig.has("front")) return files;

        ArmatureBuilder front(name + FRONT_SUFFIX, book);
        front.addAnchors(rig["front"]);
        files.push_back(skeletonFile(list, name + FRONT_SUFFIX, front.data()));
        return files;
    });
}

void packSheet(Job& job, const Source& list, const rt::Value& rig, const Embedding& art) {
    auto figures = sourcesNamed(job, list, rig["figures"], "rigs/figures", ".svg");
    for (Source& figure : figures) figure.text = art.writtenOut(figure);
    const std::string sheet = sheetOf(rig);
    job.make("sheets/" + sheet, digestOf(figures).add(job.scale()),
             [&] { return makeSheet(job, sheet, figures); });
}

}  // namespace

std::optional<Source> characterSheetMap(const Job& job) {
    const auto list = job.source(RIG_LIST);
    if (!list) return std::nullopt;

    const rt::Value rigs = list->jsonObject();
    rt::Value sheets = rt::Value::object();
    for (const auto& [name, rig] : rigs.members()) {
        sheets.set(rig["file"].toString(name), sheetOf(rig));
        if (rig.has("front")) sheets.set(name + FRONT_SUFFIX, sheetOf(rig));
    }
    return Source{list->path.parent_path() / "CharacterSheetMap.json", "", rt::toJson(sheets)};
}

void packRigs(Job& job) {
    const auto list = job.source(RIG_LIST);
    if (!list) return;

    const auto poses = job.sources("rigs/poses", ".json");
    const rt::Value rigs = list->jsonObject();
    std::map<std::string, std::string> rigOfSheet;
    for (const auto& [name, rig] : rigs.members())
        if (job.attempt([&] { packSkeleton(job, *list, name, rig, poses); }))
            rigOfSheet.emplace(sheetOf(rig), name);

    const Embedding art(job.sources("art", ".svg"));
    inParallel(rigOfSheet.size(), [&](std::size_t i) {
        job.attempt([&] { packSheet(job, *list, rigs[std::next(rigOfSheet.begin(), i)->second], art); });
    });
}

}  // namespace pack

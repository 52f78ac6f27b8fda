#include "core/Job.h"

#include "Recipes.h"
#include "core/Parallel.h"
#include "data/Errors.h"

namespace pack {
namespace {

struct AlreadyNoted {};

std::string textOf(const fs::path& path) {
    auto text = readFile(path);
    if (!text) throw rt::LoadError(path.string() + ": cannot be read");
    return std::move(*text);
}

}  // namespace

Job::Job(fs::path content, Package& package, const Cache& cache)
    : _content(std::move(content)), _package(package), _cache(cache) {}

std::vector<Source> Job::sources(const std::string& folder, std::string_view extension) const {
    const fs::path root = _content / folder;
    std::vector<Source> found;
    std::error_code noSuchFolder;
    for (const auto& entry : fs::recursive_directory_iterator(root, noSuchFolder)) {
        const fs::path& path = entry.path();
        if (path.extension() != extension || path.filename().string().starts_with('.')) continue;
        const fs::path below = path.lexically_relative(root);
        found.push_back({path, below.has_parent_path() ? below.begin()->string() : "", ""});
    }
    inParallel(found.size(), [&found](std::size_t i) { found[i].text = textOf(found[i].path); });
    std::ranges::sort(found, {}, &Source::path);
    return found;
}

std::optional<Source> Job::source(const std::string& path) const {
    if (!fs::exists(_content / path)) return std::nullopt;
    return Source{_content / path, "", textOf(_content / path)};
}

void Job::make(const std::string& product, const Digest& inputs,
               const std::function<PackedFiles()>& produce) {
    const Digest digest = Digest(PACKER_RECIPE).add(inputs);
    if (_package.holds(product, digest)) return;
    attempt([&] { _package.put(product, digest, produce()); });
}

bool Job::attempt(const std::function<void()>& work) {
    try {
        work();
        return true;
    } catch (const rt::LoadError& mistake) {
        const std::lock_guard guard(_mutex);
        _mistakes.insert(mistake.what());
        return false;
    } catch (const AlreadyNoted&) {
        return false;
    }
}

void Job::forEach(const std::vector<Source>& sources, const std::function<void(const Source&)>& work) {
    bool sound = true;
    for (const Source& source : sources) sound &= attempt([&] { work(source); });
    if (!sound) giveUp();
}

void Job::giveUp() {
    throw AlreadyNoted();
}

Digest digestOf(const std::vector<Source>& sources) {
    Digest digest;
    for (const Source& source : sources) digest.add(source.name()).add(source.text);
    return digest;
}

}  // namespace pack

#pragma once
#include "core/Cache.h"
#include "core/Package.h"
#include "core/Source.h"

namespace pack {

// One run of the packer, as its steps see it. Thread-safe.
class Job {
public:
    Job(fs::path content, Package&, const Cache&);

    // Every file with that extension in a folder of content/ and below, in the order of their paths.
    std::vector<Source> sources(const std::string& folder, std::string_view extension) const;
    std::optional<Source> source(const std::string& path) const;

    // Calls `produce`, unless the package already holds the product made from the same `inputs`. A product
    // with a mistake keeps its old files, and is tried again in the next run.
    void make(const std::string& product, const Digest& inputs, const std::function<PackedFiles()>& produce);

    // Notes the `rt::LoadError` that `work` may throw, so that one run names all mistakes. Returns false if
    // `work` has failed.
    bool attempt(const std::function<void()>& work);
    // Attempts `work` on each source, and then gives up the product if one of them had a mistake.
    void forEach(const std::vector<Source>&, const std::function<void(const Source&)>& work);
    [[noreturn]] static void giveUp();

    double scale() const { return _package.scale(); }  // texture pixels for each stage pixel
    const Cache& cache() const { return _cache; }
    const std::set<std::string>& mistakes() const { return _mistakes; }

private:
    fs::path _content;
    Package& _package;
    const Cache& _cache;
    std::mutex _mutex;
    std::set<std::string> _mistakes;
};

Digest digestOf(const std::vector<Source>&);

}  // namespace pack

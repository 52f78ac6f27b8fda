#pragma once
#include "runtime/core/Object.h"

#include <optional>
#include <string>

namespace game {

// Paths are relative to the player's folder and may not lead out of it. Callbacks run on a later turn of the
// event loop.
class IDownloader {
public:
    using OnComplete = rt::Function<void(const std::string& content)>;

    virtual void load(std::string fromFile, OnComplete = nullptr, rt::Action onError = nullptr) = 0;
    virtual void download(std::string url, std::string toFile, OnComplete = nullptr,
                          rt::Action onError = nullptr) = 0;

protected:
    ~IDownloader() = default;
};

class FileDownloader : public rt::Object, public IDownloader {
public:
    static constexpr rt::Name NAME = "FileDownloader";

    struct ShippedFile {
        std::string path;

        bool exists() const;
    };

    static FileDownloader& instance();

    void load(std::string fromFile, OnComplete = nullptr, rt::Action onError = nullptr) override;
    // Atomic: afterwards the file is either the old one or the complete new one.
    void download(std::string url, std::string toFile, OnComplete = nullptr,
                  rt::Action onError = nullptr) override;
    static ShippedFile obtainFile(std::string path) { return {std::move(path)}; }
};

}  // namespace game

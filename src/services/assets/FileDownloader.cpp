#include "services/assets/FileDownloader.h"

#include "runtime/Runtime.h"
#include "runtime/files/Folder.h"
#include "runtime/net/Http.h"
#include "services/ServicesManager.h"

namespace game {
namespace {

void answer(const std::string* content, const IDownloader::OnComplete& onComplete,
            const rt::Action& onError) {
    if (content && onComplete) onComplete(*content);
    if (!content && onError) onError();
}

}  // namespace

bool FileDownloader::ShippedFile::exists() const {
    return rt::runtime().package().exists(path);
}

FileDownloader& FileDownloader::instance() {
    return Singleton::service<FileDownloader>();
}

void FileDownloader::load(std::string fromFile, OnComplete onComplete, rt::Action onError) {
    afterMs(0, [fromFile, onComplete = std::move(onComplete), onError = std::move(onError)] {
        const std::optional<std::string> content = rt::runtime().storage().read(fromFile);
        answer(content ? &*content : nullptr, onComplete, onError);
    });
}

void FileDownloader::download(std::string url, std::string toFile, OnComplete onComplete,
                              rt::Action onError) {
    request({.url = std::move(url)})
        .then([toFile, onComplete = std::move(onComplete),
               onError = std::move(onError)](const rt::HttpResponse& response) {
            const bool kept = response.ok() && !rt::runtime().storage().write(toFile, response.body);
            answer(kept ? &response.body : nullptr, onComplete, onError);
        });
}

}  // namespace game

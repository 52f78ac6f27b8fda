#pragma once
#include "services/assets/AssetManager.h"

namespace game {

// One call of AssetManager::loadQueue, from its first file to its atlases.
class LoadRun : public rt::Object {
public:
    LoadRun(AssetManager&, std::vector<QueueEntry>, AssetManager::Progress);

    void start();
    void readAll();  // reads everything at once; use instead of `start`

    bool carries(const std::string& source) const;
    bool isRemote() const;
    bool isDone() const { return _done; }

    void abandon(const std::string& name);
    void cancel();
    void reportEnd();

private:
    struct Element {
        QueueEntry entry;
        double progress = 0;
        bool abandoned = false;
    };
    struct Description {
        std::size_t element;
        std::string bundle;
        XmlDocument xml;
    };

    bool nextIsRemote() const;
    void startNext();
    void readOn();
    void read(std::size_t element);
    void readPicture(std::size_t element);
    void download(std::size_t element);
    void process(std::size_t element, std::string extension, rt::SharedBytes);
    void store(std::size_t element, Asset);
    void addFont(const std::string& name, FontFile, const std::string& source);
    void complete(std::size_t element);
    void report(std::size_t element, double progress);
    void finish();
    void processXmls();
    rt::Texture pageOf(const Description&, const std::string& name, const char* kind);
    void buildAtlas(const Description&);
    void buildFont(const Description&);

    AssetManager& _assets;
    std::vector<Element> _elements;
    AssetManager::Progress _onProgress;
    std::vector<Description> _descriptions;
    std::size_t _started = 0;
    std::size_t _completed = 0;
    int _downloads = 0;          // in progress
    std::size_t _bytesRead = 0;  // in this frame
    rt::Handle _reading;
    bool _cancelled = false;
    bool _done = false;
};

}  // namespace game

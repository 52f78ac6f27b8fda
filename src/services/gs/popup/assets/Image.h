#pragma once
#include "services/gs/popup/assets/Asset.h"

namespace game::gs::popup {

// A picture, or a clip that plays according to its settings.
class Image : public Asset {
public:
    struct Entry {
        static const rt::FieldList& fields();

        std::string url;
        float x = 0, y = 0;
        rt::Value moviq;
    };

    Image(Entry, const FileCache&, SystemServices&);

    bool hasOutro() const override { return _player && _player->hasOutro(); }
    void triggerOutro() override { _player->triggerOutro(); }

private:
    void build() override;

    Asset* _player = nullptr;
};

const Clip& fileFor(const std::string& url, const FileCache&);  // throws an APIError if the file is missing

}  // namespace game::gs::popup

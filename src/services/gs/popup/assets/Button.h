#pragma once
#include "runtime/controls/Press.h"
#include "services/gs/popup/assets/Image.h"

namespace game::gs::popup {

// A button with up to three looks. A click sends the popup's BUTTON_CLICK, or TRANSITION_BUTTON_CLICK if the
// button may be swapped for another asset.
class Button : public Asset {
public:
    struct Entry {
        static const rt::FieldList& fields();

        float x = 0, y = 0;
        std::string url, overUrl, hitUrl;
        rt::Value moviq, id, swapId;
        bool swappable = false;
    };

    Button(Entry, const FileCache&, SystemServices&);

    bool hasOutro() const override { return _normal->hasOutro(); }
    void triggerOutro() override { _normal->triggerOutro(); }
    bool showsHandCursor() const override { return true; }
    void click();

private:
    void build() override;
    rt::Ref<Image> makeLook(const std::string& url, const FileCache&, SystemServices&) const;
    void onTouch(const rt::Touch&);
    void show(const rt::Ref<Image>&);

    const Entry _entry;
    rt::Ref<Image> _normal, _over, _hit;
    rt::Press _press;
};

}  // namespace game::gs::popup

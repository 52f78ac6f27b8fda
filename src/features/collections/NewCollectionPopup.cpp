// Two small popups that are opened by name: the announcement of a featured collectible, and the help page.
#include "features/collections/CollectibleManager.h"
#include "features/collections/MysteryBoxLoaderController.h"
#include "runtime/display/Image.h"
#include "runtime/display/Quad.h"
#include "runtime/text/TextField.h"
#include "ui/popups/PopupClasses.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {
namespace {

rt::Ref<rt::DisplayObject> backdrop(rt::Color color, float alpha) {
    auto sheet = rt::make<rt::Quad>(100, 100, color);
    sheet->setAlpha(alpha);
    sheet->setName(BaseUIBuilderPopup::OVERLAY_NAME);
    return sheet;
}

class NewCollectionPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "NewCollectionPopup";
    NewCollectionPopup(std::string collectibleId, Components components)
        : UIBuilderPopup(NAME, "new_collection"), _collectibleId(std::move(collectibleId)),
          _components(std::move(components)) {}

private:
    void init() override {
        UIBuilderPopup::init();
        buttonEvent("closeButton", [this] { closePopUp(); });
        buttonEvent("goStoreButton", [this] { closePopUp(); });
        part<rt::TextField>(*_sprite, "collectionName").setText(localized(_collectibleId + "-name"));
        part<rt::Image>(*_sprite, "collectibleImage")
            .setTexture(texture(_collectibleId), rt::Image::Fit::KeepSize);

        const std::size_t count = _components.size(), none = count;
        const float closeUp = count == 2 ? 0.5f : 0;
        showComponent("Left", count > 1 ? 0 : none, closeUp);
        showComponent("Middle", count == 2 ? none : count > 2 ? 1 : 0, 0);
        showComponent("Right", count == 2 ? 1 : 2, -closeUp);
    }

    void showComponent(const std::string& place, std::size_t index, float shiftInWidths) {
        auto& picture = part<rt::Image>(*_sprite, "component" + place);
        auto& frame = part<rt::Image>(*_sprite, "componentRarity" + place);
        const float shift = frame.width() * shiftInWidths;
        for (rt::Image* image : {&picture, &frame, &part<rt::Image>(*_sprite, "componentPlate" + place)}) {
            image->setVisible(index < _components.size());
            image->setX(image->x() + shift);
        }
        if (!picture.visible()) return;
        const ComponentDef& component = _components[index];
        picture.setTexture(texture(component.component_id), rt::Image::Fit::KeepSize);
        if (Singleton::collectibleManager().getDuplicateValue(component.component_type) > 0)
            frame.setTexture(texture(component.rarityKey("collections_")), rt::Image::Fit::KeepSize);
    }

    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override { return backdrop(0, 0.75f); }

    void onExitCallback() override {
        Singleton::mysteryBoxLoaderController().unloadAllSets(MysteryBoxLoaderController::Sets::Featured);
        UIBuilderPopup::onExitCallback();
    }

    std::string _collectibleId;
    Components _components;
};

class CollectionsHelpPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "CollectionsHelpPopup";
    CollectionsHelpPopup() : UIBuilderPopup(NAME, "collection_help_layout") {}

private:
    void init() override {
        UIBuilderPopup::init();
        buttonEvent("button_close", [this] { closePopUp(); });
    }
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override { return backdrop(0x181a1b, 0.95f); }
};

const PopupClasses::Entry ENTRIES[] = {
    {NewCollectionPopup::NAME,
     [](const PopupContext& context) {
         return rt::make<NewCollectionPopup>(context.subject,
                                             Singleton::collectibleManager().componentsOf(context.subject));
     }},
    {CollectionsHelpPopup::NAME, [](const PopupContext&) { return rt::make<CollectionsHelpPopup>(); }},
};

}  // namespace
}  // namespace game

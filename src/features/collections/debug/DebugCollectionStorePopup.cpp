// The developers' store of boxes (Ctrl+B over the list of boxes): buys them in bulk, and shows the tally by
// prize and by collectible.
#include "data/Log.h"
#include "data/formats/Json.h"
#include "features/collections/debug/BoxTally.h"
#include "runtime/controls/ScrollContainer.h"
#include "runtime/controls/TextInput.h"
#include "runtime/files/Folder.h"
#include "runtime/text/TextField.h"
#include "services/bus/StoreNotifications.h"
#include "ui/UIBuilderUIElement.h"
#include "ui/developer/FileDialog.h"
#include "ui/popups/PopupClasses.h"
#include "ui/popups/UIBuilderPopup.h"

#include <filesystem>

namespace game {
namespace {

using std::to_string;

// A line of a list, whose texts are found by name.
class DebugLine : public UIBuilderUIElement {
public:
    DebugLine(rt::Name name, std::string_view layoutName)
        : UIBuilderUIElement(name, layoutName, Scaling::ToParent) {}

protected:
    void write(std::string_view field, std::string_view text) {
        part<rt::TextField>(*_sprite, field).setText(text);
    }
};

class DebugCollectionStoreItem : public DebugLine {
public:
    explicit DebugCollectionStoreItem(BoxStoreItemVO sold)
        : DebugLine("DebugCollectionStoreItem", "debug_collection_store_item"), box(std::move(sold)) {}

    int amount() const { return std::max(0, rt::Value(_amountInput->text()).toInt()); }
    void resetValues() { show(0); }

    const BoxStoreItemVO box;

private:
    void build() override {
        DebugLine::build();
        write("boxName", box.box_id);
        _amountInput = &part<rt::Container>(*_sprite, "amountPlace").add<rt::TextInput>();
        _amountInput->setName("amountInput");
        _amountInput->setSize(120, 56);
        _amountInput->setMaxChars(4);
        resetValues();
        on(*_amountInput, rt::FOCUS_OUT, [this] {
            show(amount());
            bus().send(NotificationType::DEBUG_STORE_TEXT_UPDATED);
        });
    }

    void show(int boxes) {
        _amountInput->setText(to_string(boxes));
        write("boxPrice", to_string(boxes * box.price));
    }

    rt::TextInput* _amountInput = nullptr;
};

class DebugCollectionStoreComponentItem : public DebugLine {
public:
    DebugCollectionStoreComponentItem()
        : DebugLine("DebugCollectionStoreComponentItem", "collection_store_component_item") {}

    void init(const BoxTally::Row& row) {
        write("componentName", row.name);
        write("componentRarity", row.rarity);
        write("componentCollection", row.collectible);
        write("componentQuantity", to_string(row.quantity));
    }
};

class DebugCollectionStoreCollectibleItem : public DebugLine {
public:
    DebugCollectionStoreCollectibleItem()
        : DebugLine("DebugCollectionStoreCollectibleItem", "debug_collection_store_collectible_item") {}

    void init(const BoxTally::Collectible& row) {
        write("collectibleId", row.id);
        write("collectibleName", row.name);
        for (std::size_t i = 0; i < 3; ++i)
            write("collectibleComponent0" + to_string(i + 1),
                  i < row.components.size() ? row.components[i] : "");
        write("collectibleCompleted", row.completed ? "true" : "false");
        std::string prizes;
        for (const std::string& prize : row.rewards) prizes.append(prizes.empty() ? "" : ",").append(prize);
        write("collectiblePrizes", prizes);
    }
};

class DebugListPopup : public UIBuilderPopup {
protected:
    DebugListPopup(rt::Name name, std::string_view layoutName, BoxTally tally = {})
        : UIBuilderPopup(name, layoutName, BackKey::Closes), _tally(std::move(tally)) {}

    void init() override {
        UIBuilderPopup::init();
        buttonEvent("buttonClose", [this] { closePopUp(); });
    }
    rt::Group& linesOf(std::string_view listName) {
        auto& list = part<rt::ScrollContainer>(*_sprite, listName);
        list.setOptions({.horizontal = false, .elasticEdges = false});
        return list.content();
    }
    void write(std::string_view field, int number) {
        part<rt::TextField>(*_sprite, field).setText(to_string(number));
    }

    BoxTally _tally;
};

class DebugCollectionStoreCollectionsPopup : public DebugListPopup {
public:
    explicit DebugCollectionStoreCollectionsPopup(const BoxTally& tally)
        : DebugListPopup("DebugCollectionStoreCollectionsPopup", "debug_collection_store_collections",
                         tally) {}

private:
    void init() override {
        DebugListPopup::init();
        write("totalUraniumSpent", _tally.spent);
        rt::Group& lines = linesOf("collectibleList");
        for (const auto& row : _tally.summary()) lines.add<DebugCollectionStoreCollectibleItem>().init(row);
    }
};

class DebugCollectionStoreComponentsPopup : public DebugListPopup {
public:
    static constexpr rt::Message<std::string> SAVED{"change"};  // carries the path of the file
    static constexpr rt::Message<> CANCEL{"cancel"};

    explicit DebugCollectionStoreComponentsPopup(const BoxTally& tally)
        : DebugListPopup("DebugCollectionStoreComponentsPopup", "debug_collection_store_components", tally) {}

private:
    void init() override {
        DebugListPopup::init();
        write("totalUraniumSpent", _tally.spent);
        rt::Group& lines = linesOf("scrollContainer");
        for (const auto& row : _tally.rows) lines.add<DebugCollectionStoreComponentItem>().init(row);
        buttonEvent("buttonCollection",
                    [this] { rt::make<DebugCollectionStoreCollectionsPopup>(_tally)->displayPopUp(); });
        buttonEvent("saveButton", [this] {
            FileDialog::show({.kind = FileDialog::Kind::Save, .title = "Save As", .extension = ".json"},
                             guarded([this](const FileDialog::Paths& chosen) { save(chosen); }));
        });
    }

    void save(const FileDialog::Paths& chosen) {
        if (chosen.empty()) return send(CANCEL);
        const std::filesystem::path file(chosen.front());
        const rt::Folder folder(file.parent_path().string(), rt::Folder::Access::ReadWrite);
        const std::error_code error = folder.write(
            file.filename().string(), rt::toJson(_tally.boughtComponents(), rt::JsonLayout::Pretty));
        if (!error) return send(SAVED, chosen.front());
        rt::getLogger("Collections").warn("The tally cannot be written to %s", chosen.front().c_str());
    }
};

class DebugCollectionStorePopup : public DebugListPopup {
public:
    static constexpr rt::Name NAME = "DebugCollectionStorePopup";
    DebugCollectionStorePopup() : DebugListPopup(NAME, "debug_collection_store") {}

private:
    void init() override {
        DebugListPopup::init();
        rt::Group& lines = linesOf("scrollContainer");
        for (const BoxStoreItemVO& box : BoxTally::componentBoxes())
            _items.push_back(&lines.add<DebugCollectionStoreItem>(box));
        showTotals();
        on(bus(), NotificationType::DEBUG_STORE_TEXT_UPDATED, [this] { showTotals(); });
        buttonEvent("buttonBuy", [this] { buy(); });
        buttonEvent("buttonReset", [this] { _tally = {}; });
        buttonEvent("buttonComponent",
                    [this] { rt::make<DebugCollectionStoreComponentsPopup>(_tally)->displayPopUp(); });
    }

    void showTotals() {
        int boxes = 0, price = 0;
        for (const DebugCollectionStoreItem* item : _items) {
            boxes += item->amount();
            price += item->amount() * item->box.price;
        }
        write("totalBoxAmount", boxes);
        write("totalPriceAmount", price);
    }

    void buy() {
        for (DebugCollectionStoreItem* item : _items) {
            _tally.buy(item->box, item->amount());
            item->resetValues();
        }
        showTotals();
    }

    std::vector<DebugCollectionStoreItem*> _items;
};

const PopupClasses::Entry ENTRY{DebugCollectionStorePopup::NAME,
                                [](const PopupContext&) { return rt::make<DebugCollectionStorePopup>(); }};

}  // namespace
}  // namespace game

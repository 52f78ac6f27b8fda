#include "app/developer/popups/DLCViewPopup.h"

#include "services/Singleton.h"
#include "services/assets/DLCManager.h"
#include "ui/developer/PlumageUIUtil.h"
#include "ui/screens/LayoutUtils.h"

namespace game {
namespace {

constexpr std::string_view MAP_WINDOWS = "window_bg";
constexpr float ROWS_ABOVE = 160;

}  // namespace

DLCViewPopup::DLCViewPopup()
    : FormPopup("DLC", {0.9f * LayoutUtils::stageWidth(), 0.9f * LayoutUtils::stageHeight()}, 0) {}

void DLCViewPopup::build() {
    FormPopup::build();
    setName("DLCViewPopup");
    const auto add = [this](rt::Group& row, std::string_view label, rt::Action action) {
        row.addChild(PlumageUIUtil::buttonWithLabelAndCallback(scope(), label, std::move(action)));
    };
    rt::Group& choices = addRow();
    add(choices, "Show All", [this] { showFiles("", ""); });
    add(choices, "Ignore Map", [this] { showFiles("", MAP_WINDOWS); });
    rt::Group& search = addRow();
    add(search, "Search: ", [this] { showFiles(_search->text(), ""); });
    _search = &search.add<rt::TextInput>();
    _search->setName("search");

    _files = &form().addChild(PlumageUIUtil::scrollContainerWithVerticalLayout(0));
    _files->setName("files");
    _files->setSize(formWidth(), formArea().height - ROWS_ABOVE);
    addButton("Close", [this] { removePopUp(); });
}

void DLCViewPopup::showFiles(std::string_view filter, std::string_view ignored) {
    _files->content().removeChildren();
    for (const auto& [name, count] : Singleton::dlcManager().getFiles())
        if (name.find(filter) != name.npos && (ignored.empty() || name.find(ignored) == name.npos))
            _files->content().addChild(makeCaption(name + ": " + std::to_string(count)));
    _files->scrollTo({});
}

}  // namespace game

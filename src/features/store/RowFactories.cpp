#include "features/store/RowFactories.h"

#include "features/store/popups/StorePopUp.h"
#include "features/store/rows/CoinListRows.h"
#include "features/store/rows/UraniumStoreRowElement.h"

namespace game {
namespace {

struct LentFactory : IScrollItemFactory {
    explicit LentFactory(IScrollItemFactory& factory) : factory(factory) {}
    rt::Ref<rt::DisplayObject> createScrollItem(std::string_view name) override {
        return factory.createScrollItem(name);
    }

    IScrollItemFactory& factory;
};

template <class Row> rt::Ref<rt::DisplayObject> rowNamed(std::string_view name) {
    const auto row = rt::make<Row>();
    row->setName(name);
    return row;
}

}  // namespace

std::unique_ptr<IScrollItemFactory> RowFactory::lend() {
    return std::make_unique<LentFactory>(*this);
}

rt::Ref<rt::DisplayObject> StoreRowFactory::createScrollItem(std::string_view instanceName) {
    if (instanceName.starts_with(StorePopUp::ROW_PREFIX)) return rowNamed<StoreRow>(instanceName);
    return instanceName.starts_with(StorePopUp::BUNDLE_PREFIX) ? rowNamed<StoreBundleElement>(instanceName)
                                                               : nullptr;
}

rt::Ref<rt::DisplayObject> UraniumStoreRowFactory::createScrollItem(std::string_view instanceName) {
    return rowNamed<UraniumStoreRow>(instanceName);
}

}  // namespace game

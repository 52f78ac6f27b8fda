#pragma once
#include "ui/lists/ScrollingContainer.h"

namespace game {

// Makes rows of a list. Each factory lives as long as the game runs, and all lists share it.
class RowFactory : public rt::Object, public IScrollItemFactory {
public:
    std::unique_ptr<IScrollItemFactory> lend();
};

class StoreRowFactory : public RowFactory {
public:
    static constexpr rt::Name NAME = "StoreRowFactory";
    rt::Ref<rt::DisplayObject> createScrollItem(std::string_view instanceName) override;
};

class UraniumStoreRowFactory : public RowFactory {
public:
    static constexpr rt::Name NAME = "UraniumStoreRowFactory";
    rt::Ref<rt::DisplayObject> createScrollItem(std::string_view instanceName) override;
};

}  // namespace game

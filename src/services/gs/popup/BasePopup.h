#pragma once
#include "services/gs/popup/PopupFactory.h"

namespace game::gs {

// Waits for its files and then builds its content. If that fails it stays empty, and sends POPUP_LOAD_FAILED.
class BasePopup : public Popup {
public:
    using Files = PopupFactory::Files;

    BasePopup(PopupFactory& factory, rt::Value data, Files files, SystemServices& system)
        : _factory(factory), _system(system), _data(std::move(data)), _files(std::move(files)) {}

    bool isLoaded() const override { return !_disposed && _factory.filesLoaded(_files); }
    bool hasDisplayObject() const override { return true; }
    rt::Container& displayObject() const override { return *_base; }
    const rt::Value& data() const override { return _data; }
    FileCache assets() const override;

    // These throw an APIError, because only a FileCachePopup has named assets.
    std::optional<std::string> getText(std::string_view name) const override;
    void removeAsset(std::string_view name) override;
    void swapAsset(std::string_view name) override;

    void rearm() override {}
    void dispose() override;

protected:
    void build() override;
    virtual void buildBase() {}
    virtual void buildAll() {}
    bool disposed() const { return _disposed; }

    PopupFactory& _factory;
    SystemServices& _system;

private:
    void onFileLoaded();

    const rt::Value _data;
    const Files _files;
    // As large as its clip rectangle, even without children.
    struct Panel : rt::Container {
        rt::Rect boundsUnder(const rt::Matrix& matrix) const override {
            return clipRect() ? matrix.apply(*clipRect()) : Container::boundsUnder(matrix);
        }
    };
    const rt::Ref<rt::Container> _base = rt::make<Panel>();
    bool _disposed = false;
    rt::Scope _waiting{*this};
};

class InteractiveImagePopup : public BasePopup {
public:
    using BasePopup::BasePopup;

private:
    void buildAll() override;
};

// Only loads files, which the caller then shows.
class SocialPanelPopup : public BasePopup {
public:
    using BasePopup::BasePopup;
    bool hasDisplayObject() const override { return false; }
};

}  // namespace game::gs

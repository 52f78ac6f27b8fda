#pragma once
#include "services/Singleton.h"
#include "services/gs/GS.h"

namespace game {

// An object whose `_data` is saved on the device, under the key that the constructor gets. Members that are
// missing in the save get the defaults of `Data`.
template <rt::Record Data, class Base = rt::EventDispatcher>
class AbstractPersistableObject : public Base, private Persistable {
public:
    bool persistence() const { return _enabled; }
    void setPersistence(bool enabled) { _enabled = enabled; }

    void store() {
        if (_enabled) _handle.persist();
    }

protected:
    explicit AbstractPersistableObject(std::string_view key) : _key(key) {}

    void build() override {
        Base::build();
        _handle = Singleton::gs().persistence().registerObject(*this);
    }

    Data _data;

private:
    std::string_view defaultKey() const override { return _key; }
    void recover(std::string_view, int, const rt::Value& record) override {
        _data = rt::readRecord<Data>(record);
    }
    rt::Value persist(std::string_view) override { return rt::writeRecord(_data); }

    const std::string _key;
    PersistenceHandle _handle;
    bool _enabled = true;
};

}  // namespace game

#pragma once
#include "services/BaseStartupManager.h"
#include "services/BuildConfig.h"
#include "services/player/AbstractPersistableObject.h"

namespace game {

// A social record that is saved on this device, and the task that fetches it again. On the web page the game
// reads saved records, but writes none.
template <rt::Record Data> class AbstractSocialObject : public AbstractPersistableObject<Data, ICommand> {
public:
    bool empty() const { return rt::writeRecord(this->_data) == rt::writeRecord(Data{}); }
    virtual void populate() = 0;  // always ends with COMPLETE, also after a failure
    void execute() final { populate(); }

protected:
    using AbstractPersistableObject<Data, ICommand>::AbstractPersistableObject;

    void build() override {
        AbstractPersistableObject<Data, ICommand>::build();
        this->setPersistence(Singleton::buildConfig().MOBILE_BUILD);
    }
};

}  // namespace game

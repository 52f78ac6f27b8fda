#pragma once
#include "features/events/cascade/CascadeSalesConfig.h"

namespace game {

// How far the player has come in the sale. The record stays in the profile until another run begins; every
// change is saved.
class CascadeSalesPersistence : public rt::Object {
public:
    static constexpr rt::Name NAME = "CascadeSalesPersistence";
    static CascadeSalesPersistence& getInstance();

    void recoverData(const CascadeSalesInstanceVO&);      // starts a new record if this is a new run
    bool getEventInited() const { return _eventInited; }  // true after recoverData, until the game ends

    int getEventId() const { return record().eventId; }
    int getCurrentSale() const { return record().currentSale; }  // an index into the sales of the run
    int getCurrentCycle() const { return record().currentCycle; }
    std::string getPendingPurchase() const { return record().pendingPurchase; }
    bool getEventShown() const { return record().shown; }  // true once the popup has been open

    void setCurrentSale(int sale);
    void setCurrentCycle(int cycle);
    void setPendingPurchase(std::string_view sku);  // the offer that is being paid for, or empty
    void setEventShown(bool shown);

private:
    struct Record {
        int eventId = 0, currentSale = 0, currentCycle = 0;
        std::string pendingPurchase;
        bool shown = false;
        static const rt::FieldList& fields();
    };
    static std::optional<Record> stored();
    static Record record() { return stored().value_or(Record()); }
    static void saveData(const Record&);
    template <class T> static void set(T Record::*member, T value) {
        Record changed = record();
        changed.*member = std::move(value);
        saveData(changed);
    }

    bool _eventInited = false;
};

}  // namespace game

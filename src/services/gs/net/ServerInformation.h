#pragma once
#include "services/gs/net/OOBManager.h"
#include "services/gs/state/Persistence.h"

namespace game::gs {

// The server's data about this client. They are requested once in each run, in part "i" of the data that are
// added to requests.
class ServerInformationService : public rt::Object, public OOBSource, private Persistable {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.services.ServerInformation";

    ServerInformationService(MandatoryPersistence& persistence, OOBManager& oob)
        : _persistence(persistence), _oob(oob) {}

    const rt::Value& cohort() const { return _data["cohort"]; }
    rt::Value getMap() const;                                        // clientId, installTs and the cohorts
    std::string alias() const { return _data["alias"].toString(); }  // "alias" and 16 hex digits

    rt::Value oobBuildRequest() override;
    void oobProcessResponse(const rt::Value& part) override;

protected:
    void build() override;

private:
    std::string_view defaultKey() const override { return "com.vantor.gs.services.ServerInformationService"; }
    void recover(std::string_view, int, const rt::Value& blob) override;
    rt::Value persist(std::string_view) override;

    MandatoryPersistence& _persistence;
    OOBManager& _oob;
    PersistenceHandle _handle;
    rt::Value _data;
    int _version = -1, _acknowledged = -1;
    bool _bootstrap = true;
};
using ServerInformation = ServerInformationService;

// The id by which other players, the help desk and the server's operators know this player. (The client id is
// secret.) Empty until the server has sent it.
std::string playerAlias();

}  // namespace game::gs

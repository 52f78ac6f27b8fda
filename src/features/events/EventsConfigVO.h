// Three documents describe the events. An entry of "EventsConfigLive", which contains the server's calendar,
// replaces the entry of "EventsConfig" completely. Then missing keys are filled from the template that the
// entry names in "EventsDefaultConfig". The templates themselves are completed from that document's
// "defaultConfig". If a player has begun an event under its "formerId", it keeps that id for them.
#pragma once
#include "features/events/EventDef.h"
#include "services/config/BootstrapConfig.h"

namespace game {

struct EventsDefaultConfigVO {
    static constexpr std::string_view defaultConfigId = "defaultConfigId";

    rt::Value ab, defaultConfig;
    rt::Value events;  // the templates, completed

    static void mergeFiles(rt::Value& entry, const rt::Value& completing);

    static Config<EventsDefaultConfigVO> get();
    static const rt::FieldList& fields();
    void afterRead(const rt::Value&);
};

struct EventsConfigLiveVO {
    rt::Value ab;
    rt::Value events;  // by id, merged from all groups of the document

    void mergeFiles(rt::Value& otherEvents) const;

    static Config<EventsConfigLiveVO> get();
    static const rt::FieldList& fields();
    void afterRead(const rt::Value&);
};

struct EventsConfigVO {
    rt::Value ab;
    EventsById events;

    // Adds to the existing definitions; a definition that is read again keeps its address. Entries that
    // cannot be read are logged and left out. Those of an unknown type are skipped silently.
    void fromJSONObject(const rt::Value& document);
};

}  // namespace game

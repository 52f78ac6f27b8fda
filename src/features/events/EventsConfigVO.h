// Three documents describe the events. An entry of "EventsConfigLive", which is how the server's calendar
// arrives, replaces the one of "EventsConfig" whole. It is then completed, key by key, from the template that
// it names in "EventsDefaultConfig", whose own gaps are filled from that document's "defaultConfig". A player
// who has begun an event under its "formerId" keeps it under that id.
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

    // Adds to what it holds; a definition that is read again keeps its address. An entry that cannot be read
    // is named in the log and left out, and one of an unknown type is skipped silently.
    void fromJSONObject(const rt::Value& document);
};

}  // namespace game

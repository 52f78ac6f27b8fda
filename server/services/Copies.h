// The server's copies of documents that a device owns. A copy's version is the MD5 of its JSON, and not a
// number: numbers would start again if the server lost its file, and could then match the wrong copy.
#pragma once
#include "server/Service.h"

namespace server {

constexpr Table STATES{"states"};

std::string versionOfCopy(const Value& document);

// Takes a whole document, or a delta from the version that the caller names. Returns the new version; absent
// if the delta does not fit, which makes the device send everything.
Value updateCopy(Call&, Table, const Value& version, const Value& update);

}  // namespace server

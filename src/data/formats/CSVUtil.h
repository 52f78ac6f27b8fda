// Nested data as comma-separated lines, for a designer's spreadsheet. Nothing is quoted or escaped.
#pragma once
#include "data/Value.h"

namespace rt::CSVUtil {

std::string convertObject(const Value&);  // a line for each member: key, value
std::string convertArray(const Value&);   // a line for each element

}  // namespace rt::CSVUtil

// Fills records from MessagePack, which the server can send instead of JSON. Unpacked is a decoded MessagePack value.
#pragma once

#include <variant>

#include "engine/fields.h"

namespace Live::Api {
struct Unpacked;
using UnpackedList = std::vector<Unpacked>;
using UnpackedMap = std::vector<std::pair<std::string, Unpacked>>;
struct Unpacked : std::variant<int64_t, std::string, UnpackedList, UnpackedMap> {
  using variant::variant;
};

// Unknown members are logged and ignored, and so are unexpected lists and maps. A number in place of a string, or a
// string in place of a number, throws an exception. A value that is not a map gives an empty record.
void Unpack(const Unpacked& from, void* into, const engine::Type& type);
template <class Record> Record Unpack(const Unpacked& map) {
  Record record;
  Unpack(map, &record, engine::typeOf<Record>);
  return record;
}
}  // namespace Live::Api

// The server's second format is MessagePack instead of JSON. What a decoder makes of its bytes becomes a record here.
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

// Members that the record lacks are logged and passed over, lists and maps where it has none are passed over too. A
// number for a text, or the other way round, is an exception. What is no map at all makes an empty record.
void Unpack(const Unpacked& from, void* into, const engine::Type& type);
template <class Record> Record Unpack(const Unpacked& map) {
  Record record;
  Unpack(map, &record, engine::typeOf<Record>);
  return record;
}
}  // namespace Live::Api

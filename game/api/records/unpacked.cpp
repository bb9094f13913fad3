#include "game/api/records/unpacked.h"

#include "engine/log.h"
#include "engine/value.h"

namespace Live::Api {
using engine::Type;

static void SetProperty(void* record, const engine::Table& table, const std::string& key, const Unpacked& data) {
  const engine::Field* field = table.Find(key);
  if (!field) return engine::LogError("{0} property is null.", key);
  const Type& type = field->type->kind == Type::Maybe ? *field->type->of : *field->type;
  if (std::holds_alternative<UnpackedList>(data) && type.kind != Type::List) return;
  if (std::holds_alternative<UnpackedMap>(data) && type.kind != Type::Record) return;
  Unpack(data, field->In(record), *field->type);
}

void Unpack(const Unpacked& from, void* into, const Type& type) {
  const auto* number = std::get_if<int64_t>(&from);
  const auto* text = std::get_if<std::string>(&from);
  const auto* list = std::get_if<UnpackedList>(&from);
  const auto* map = std::get_if<UnpackedMap>(&from);
  if (type.kind == Type::Maybe) {
    type.Renew(into, 1);
    Unpack(from, type.At(into, 0), *type.of);
  } else if (type.kind == Type::Record) {
    if (!map) return engine::LogWarning("Parameter {0} is null", "Live.Api." + std::string(type.table().name));
    for (const auto& [key, data] : *map) SetProperty(into, type.table(), key, data);
  } else if (type.kind == Type::List && list) {
    type.Renew(into, list->size());
    for (size_t i = 0; i < list->size(); ++i) Unpack((*list)[i], type.At(into, i), *type.of);
  } else if (type.kind == Type::Text && text) {
    *static_cast<std::string*>(into) = *text;
  } else if (type.kind == Type::Whole && number && (type.size == 8 || *number == int(*number))) {
    engine::Value(*number).ConvertTo(into, type);
  } else {
    engine::Fail("an answer has a value of another type than its record");
  }
}
}  // namespace Live::Api

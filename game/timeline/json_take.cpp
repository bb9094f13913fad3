#include "game/timeline/json_take.h"

#include "engine/field_ref.h"
#include "engine/world.h"

namespace Pavorine::TimelineFacade {
JSONEventParameter::JSONEventParameter(const Value& value) {
  const Type* const type = value.GetType();
  if (!type) valueType = Invalid;
  else if (type->kind == Type::Bool) valueType = Boolean, val_bool = value.As<bool>();
  else if (type->kind == Type::Whole) valueType = type->size == 8 ? Long : Integer, val_int = value.As<int>();
  else if (type->kind == Type::Real) valueType = type->size == 8 ? Double : Float, val_float = value.As<float>();
  else if (type == &typeOf<vec2>) valueType = Vector2, val_vect2 = value.As<vec2>();
  else if (type == &typeOf<vec3>) valueType = Vector3, val_vect3 = value.As<vec3>();
  else if (type == &typeOf<vec4>) valueType = Vector4, val_vect4 = value.As<vec4>();
  else if (type == &typeOf<engine::Rect>) valueType = Rect, val_rect = value.As<engine::Rect>();
  else if (type->kind == Type::List) {
    valueType = Array;
    for (const Value& item : value.As<Value::List>()) array.emplace_back(item);
  } else if (type->kind == Type::Reference) {
    valueType = Object;
    if (const auto component = value.As<Ref<Component>>()) {
      val_obj = ClassName(*component);
      val_obj_extra = component->Object()->name;
    } else if (const auto object = value.As<Ref<GameObject>>()) {
      val_obj = object->name;
    }
  } else {
    valueType = String, val_string = value.As<std::string>();
  }
}

Value JSONEventParameter::ToObject() const {
  switch (valueType) {
    case Integer: return val_int;
    case Long: return int64_t(val_int);
    case Float: return val_float;
    case Double: return double(val_float);
    case Vector2: return vec2(val_vect2);
    case Vector3: return vec3(val_vect3);
    case Vector4: return vec4(val_vect4);
    case Color: return engine::Color(val_color);
    case Rect: return engine::Rect(val_rect);
    case String: return val_string;
    case Char: return val_string.substr(0, 1);
    case Boolean: return val_bool;
    case Array: {
      Value::List items;
      for (const JSONEventParameter& item : array) items.push_back(item.ToObject());
      return items;
    }
    case Object: {
      const Ref<GameObject> object = World::Find(val_obj_extra.empty() ? val_obj : val_obj_extra, Search::All);
      if (!object || val_obj_extra.empty()) return object;
      for (const Ref<Component>& component : object->GetAll<Component>())
        if (ClassName(*component) == val_obj) return component;
      return {};
    }
    default: return {};
  }
}
}  // namespace Pavorine::TimelineFacade

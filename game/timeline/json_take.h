// A take as plain JSON, which names its objects. Tools that have no objects read and write it.
#pragma once

#include "engine/value.h"

namespace Pavorine::TimelineFacade {
using namespace engine;

struct JSONVector2 {
  JSONVector2(const vec2& v = vec2(0)) : x(v.x), y(v.y) {}
  operator vec2() const { return {x, y}; }
  float x, y;
  FIELDS(JSONVector2, x, y)
};
struct JSONVector3 {
  JSONVector3(const vec3& v = vec3(0)) : x(v.x), y(v.y), z(v.z) {}
  operator vec3() const { return {x, y, z}; }
  float x, y, z;
  FIELDS(JSONVector3, x, y, z)
};
struct JSONVector4 {
  JSONVector4(const vec4& v = vec4(0)) : x(v.x), y(v.y), z(v.z), w(v.w) {}
  operator vec4() const { return {x, y, z, w}; }
  float x, y, z, w;
  FIELDS(JSONVector4, x, y, z, w)
};
using JSONQuaternion = JSONVector4;
struct JSONColor {
  JSONColor(const Color& color = kClear) : r(color.r), g(color.g), b(color.b), a(color.a) {}
  operator Color() const { return {r, g, b, a}; }
  float r, g, b, a;
  FIELDS(JSONColor, r, g, b, a)
};
struct JSONRect {
  JSONRect(const Rect& rect = {}) : x(rect.min.x), y(rect.min.y), width(rect.size.x), height(rect.size.y) {}
  operator Rect() const { return {{x, y}, {width, height}}; }
  float x, y, width, height;
  FIELDS(JSONRect, x, y, width, height)
};

// A value of any type.
struct JSONEventParameter {
  enum ValueType {
    Invalid = -1,
    Integer,
    Long,
    Float,
    Double,
    Vector2,
    Vector3,
    Vector4,
    Color,
    Rect,
    String,
    Char,
    Object,
    Array,
    Boolean
  };
  int valueType = Integer;
  bool val_bool = false;
  int val_int = 0;
  float val_float = 0;
  JSONVector2 val_vect2;
  JSONVector3 val_vect3;
  JSONVector4 val_vect4;
  JSONColor val_color;
  JSONRect val_rect;
  std::string val_string;
  std::string val_obj, val_obj_extra;  // the name of an object; of a component its class, and behind it its object
  std::vector<JSONEventParameter> array;
  FIELDS(JSONEventParameter, valueType, val_bool, val_int, val_float, val_vect2, val_vect3, val_vect4, val_color,
         val_rect, val_string, val_obj, val_obj_extra, array)

  JSONEventParameter() = default;
  explicit JSONEventParameter(const Value& value);
  Value ToObject() const;
};

// The state of an object at the beginning.
struct JSONInit {
  std::string type, typeExtra, go;
  JSONVector3 position;
  JSONQuaternion rotation;
  std::vector<float> floats;
  std::vector<std::string> strings, stringsExtra;
  int _int = 0;
  int64_t _long = 0;
  double _double = 0;
  JSONVector2 _vect2;
  JSONColor _color;
  JSONRect _rect;
  FIELDS(JSONInit, type, typeExtra, go, position, rotation, floats, strings, stringsExtra, _int, _long, _double, _vect2,
         _color, _rect)
};
// What happens to an object after a while.
struct JSONAction {
  std::string method, go;
  float delay = 0, time = 0;  // seconds
  int easeType = 0;
  std::vector<float> customEase;
  std::vector<std::string> strings, stringsExtra;
  std::vector<float> floats, floatsExtra;
  std::vector<uint8_t> bools;
  std::vector<int> ints;
  std::vector<int64_t> longs;
  std::vector<double> doubles;
  std::vector<JSONVector3> path;  // may be assigned from points, and read as such
  std::vector<JSONVector2> vect2s;
  std::vector<JSONColor> colors;
  std::vector<JSONRect> rects;
  std::vector<JSONEventParameter> eventParams;
  FIELDS(JSONAction, method, go, delay, time, easeType, customEase, strings, stringsExtra, floats, floatsExtra, bools,
         ints, longs, doubles, path, vect2s, colors, rects, eventParams)

  void SetPath(const std::vector<vec3>& points) { path.assign(points.begin(), points.end()); }
  std::vector<vec3> GetVector3Path() const { return {path.begin(), path.end()}; }
};
struct JSONTake {
  std::string takeName;
  std::vector<JSONInit> inits;
  std::vector<JSONAction> actions;
  FIELDS(JSONTake, takeName, inits, actions)
};
}  // namespace Pavorine::TimelineFacade

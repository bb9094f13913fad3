// Paper in the air. Every piece follows from the time since the first one: it sails down, turns, and comes to rest on the
// stage. With a `_Speed` all are thrown at once. Those with a length are streamers, which trail behind their end.
property _TintNear 1 1 1 1
property _Now 0
property _Until 1000000
property _Rate 1
property _Life 8
property _Area 12 1 9
property _Fall 1
property _Speed 0 0.25
property _Size 0.07 0.1 0 0  // width, height, length of a streamer, shape
property _Stage -7 -4.4 7 3.2  // from x and z to x and z
pass
cull off
shared
varying vec3 color;
varying vec2 place;
vertex
const float turn = 6.2831853;
const float drag = 1.5;
void main() {
  float born = 0.12 * _uv0.x;
  if (_Speed.x == 0.0) born = (floor(_Now / _Life - _uv0.x) + _uv0.x) * _Life;
  float age = _Now - born;
  place = _position.xy;
  gl_Position = vec4(2, 2, 2, 1);  // outside of the picture
  if (born < 0.0 || born > _Until || age < 0.0 || age > _Life || _uv1.z >= _Rate) return;

  vec3 from = PointToWorld((_uv0.yzw - 0.5) * _Area), way = vec3(0, -1, 0);
  float fall = _Fall * (0.8 + 0.4 * _uv1.x);
  vec3 at = from - vec3(0, fall * age, 0);
  if (_Speed.x > 0.0) {
    float aside = _Speed.y * sqrt(_uv0.y), around = turn * _uv0.z, slowed = exp(-drag * age);
    vec3 thrown = normalize(VectorToWorld(vec3(sin(aside) * cos(around), sin(aside) * sin(around), cos(aside))));
    thrown *= _Speed.x * (0.55 + 0.45 * _uv0.w);
    at = from + thrown * (1.0 - slowed) / drag - vec3(0, fall * (age - (1.0 - slowed) / drag), 0);
    way = normalize(thrown * slowed - vec3(0, fall * (1.0 - slowed), 0));
  }
  bool isAbove = at.x > _Stage.x && at.z > _Stage.y && at.x < _Stage.z && at.z < _Stage.w;
  float ground = isAbove ? 0.008 + 0.006 * _uv1.z : -2.0, flying = clamp((at.y - ground) * 2.0, 0.0, 1.0);
  float swing = age * (1.5 + _uv1.y) + turn * _uv1.x;
  at += vec3(sin(swing), 0, cos(swing * 0.7)) * 0.22 * flying * min(age, 1.0);
  at.y = max(at.y, ground);

  // Nothing flies through the camera. Streamers vanish earlier: near it one would see their corners.
  vec2 near = _Size.z > 0.0 ? vec2(2.5, 5.0) : vec2(0.7, 2.5);
  float size = smoothstep(near.x, near.y, distance(at, _CameraPosition)) * min(age * 4.0, 1.0);
  float heading = turn * _uv1.y + age * 0.8 * flying;
  vec3 right = vec3(cos(heading), 0, sin(heading)), normal;
  if (_Size.z > 0.0) {
    float along = _position.y * _Size.z;
    normal = cross(right, way);
    at += normal * sin(along * 9.0 - age * 7.0 + turn * _uv1.x) * 0.05 - way * along;
    at.y = max(at.y, ground);
    at += right * _position.x * _Size.x * 0.5 * size;
  } else {
    float tilt = 2.6 * sin(swing * 2.3) * flying;
    vec3 up = vec3(-sin(heading) * cos(tilt), sin(tilt), cos(heading) * cos(tilt));
    normal = cross(right, up);
    at += (right * _position.x * _Size.x + up * (_position.y * 2.0 - 1.0) * _Size.y) * 0.5 * size;
  }
  color = _color.rgb * mix(vec3(1), _TintNear.rgb, 0.5) * (0.7 + 0.3 * abs(normal.y));
  gl_Position = _ViewProjection * vec4(at, 1);
}
fragment
void main() {
  vec2 p = vec2(place.x, place.y * 2.0 - 1.0);
  if (_Size.w == 1.0 && dot(p, p) > 1.0) discard;
  if (_Size.w == 2.0 && abs(p.x) > (1.0 - p.y * p.y) * (0.75 - 0.25 * p.y)) discard;
  if (_Size.w == 3.0 && abs(p.x) > place.y) discard;
  _out = vec4(color, 0);
}

// Soft shadows that spread from two feet.
property _LeftFoot 0 0 1 0  // its place on the floor, how high it is, and whether it is there
property _RightFoot 0 0 1 0
property _Size 0.25 0.5 0.012 1.5  // width, length, height of the floor, size of a shadow that is about to fade
property _Strength 0.14
pass
blend over
writes color
cull off
shared
varying vec2 place;
varying float strength;
vertex
void main() {
  vec4 foot = _uv0.x < 0.5 ? _LeftFoot : _RightFoot;
  float angle = _uv0.y, size = mix(1.0, _Size.w, foot.z) * foot.w;
  vec2 way = vec2(sin(angle), cos(angle)), aside = vec2(way.y, -way.x);
  float along = mix(-0.35, 1.0, _position.y * 0.5 + 0.5) * _Size.y + foot.z * 0.3;
  vec2 at = foot.xy + (aside * _position.x * _Size.x * 0.6 + way * along) * size;
  place = _position.xy;
  strength = _Strength * (1.0 - foot.z) * 1.4;
  gl_Position = _ViewProjection * vec4(at.x, _Size.z, at.y, 1);
}
fragment
void main() {
  vec2 p = vec2(place.x, place.y < -0.3 ? (place.y + 0.3) / 0.7 : (place.y + 0.3) / 1.3);
  _out = vec4(0, 0, 0, strength * smoothstep(1.0, 0.2, length(p)));
}

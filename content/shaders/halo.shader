// A soft light around a lantern, and a little of it before the lantern itself. Each face shows one side.
property _Color 1 0.718 0.396 1
pass
blend over
writes color alpha
cull front
shared
varying vec2 place;
vertex
void main() {
  place = _uv * 2.0 - 1.0;
  gl_Position = PointToScreen(_position);
}
fragment
void main() {
  float far = min(length(place), 1.0), light = 0.5 * (1.0 - far) * (1.0 - far);
  _out = _Color * light * (1.0 + (1.0 - light) * smoothstep(0.15, 0.35, far));
}

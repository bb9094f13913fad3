// The round glow of a lamp that is far away. It shines, so rays can begin in it.
property _Color 1 1 1 0
pass
blend add
writes color alpha
cull off
shared
varying vec2 place;
vertex
void main() {
  vec3 middle = PointToWorld(vec3(0)), right = vec3(_View[0].x, _View[1].x, _View[2].x);
  vec3 up = vec3(_View[0].y, _View[1].y, _View[2].y);
  float radius = length(VectorToWorld(vec3(0, 1, 0))) * 1.6;
  place = _position.xy;
  gl_Position = _ViewProjection * vec4(middle + (right * place.x + up * place.y) * radius, 1);
}
fragment
void main() {
  float near = 1.0 - min(length(place), 1.0);
  _out = vec4(_Color.rgb * near * near * 0.8, smoothstep(0.3, 0.7, near));
}

// The picture with the light around its lamps, which brightens without ever reaching white, and with its colors graded.
property _MainTex black
property _Light black
property _Strength 0.8
property _Soft black
property _Blur 0
property _Grade matrix
keyword SMOOTH  // the edges, of a picture without samples
pass
depth off
cull off
writes color alpha
shared
varying vec2 uv;
vertex
void main() {
  uv = _uv;
  gl_Position = vec4(_position, 1);
}
fragment
#ifdef SMOOTH
// Blurs along an edge, which runs across the change of brightness, but takes in nothing from beyond its ends.
vec3 Seen() {
  vec2 pixel = 1.0 / vec2(textureSize(_MainTex, 0)), half_ = 0.5 * pixel;
  float a = texture(_MainTex, uv - half_).g, b = texture(_MainTex, uv + vec2(half_.x, -half_.y)).g;
  float c = texture(_MainTex, uv + vec2(-half_.x, half_.y)).g, d = texture(_MainTex, uv + half_).g;
  vec2 way = vec2(c + d - a - b, a + c - b - d);
  way = clamp(way / (min(abs(way.x), abs(way.y)) + max(0.03 * (a + b + c + d), 0.01)), -8.0, 8.0) * pixel;
  vec3 near = 0.5 * (texture(_MainTex, uv - way / 6.0).rgb + texture(_MainTex, uv + way / 6.0).rgb);
  vec3 far = 0.5 * near + 0.25 * (texture(_MainTex, uv - 0.5 * way).rgb + texture(_MainTex, uv + 0.5 * way).rgb);
  return far.g < min(min(a, b), min(c, d)) || far.g > max(max(a, b), max(c, d)) ? near : far;
}
#else
vec3 Seen() { return texture(_MainTex, uv).rgb; }
#endif
void main() {
  vec3 color = Seen();
  if (_Blur > 0.0) color = mix(color, texture(_Soft, uv).rgb, _Blur);
  color += texture(_Light, uv).rgb * _Strength * (1.0 - color);
  _out = vec4((_Grade * vec4(color, 1)).rgb, 1);
}

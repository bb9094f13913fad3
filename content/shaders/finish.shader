// The picture with the light around its lamps, which brightens without ever reaching white, and with its colors graded.
property _MainTex black
property _Light black
property _Strength 0.8
property _Soft black
property _Blur 0
property _Grade matrix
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
void main() {
  vec3 color = texture(_MainTex, uv).rgb;
  if (_Blur > 0.0) color = mix(color, texture(_Soft, uv).rgb, _Blur);
  color += texture(_Light, uv).rgb * _Strength * (1.0 - color);
  _out = vec4((_Grade * vec4(color, 1)).rgb, 1);
}

// The picture with the light around its lamps, which brightens without ever reaching white.
property _MainTex black
property _Light black
property _Strength 0.8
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
  _out = vec4(color + texture(_Light, uv).rgb * _Strength * (1.0 - color), 1);
}

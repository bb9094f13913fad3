// Lights that run over a surface.
property _MainTex clear
pass
blend one oneMinusSourceAlpha one one
writes color alpha
cull off
shared
varying vec2 uv;
varying vec4 color;
vertex
void main() {
  uv = _uv * _MainTex_ST.xy + _MainTex_ST.zw;
  color = vec4(_color.rgb, 1);
  gl_Position = PointToScreen(_position);
}
fragment
void main() {
  _out = texture(_MainTex, uv) * color;
}

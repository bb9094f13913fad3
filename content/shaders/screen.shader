// A film in cells. `_Cells` are the corners of this one and of the next.
property _MainTex black
property _Cells 0 0.875 0 0.875
property _CellSize 0.25 0.125
property _Share 0
property _Movie black
property _FadeRate 1
property _MovieShape 1 1 0 0  // scale and begin of what is shown of it
property _MovieBlendRate 0  // how much of the picture is live
property _Bright 0.78
property _Glow 0.35
pass
shared
varying vec2 uv;
varying vec2 whole;
vertex
void main() {
  uv = clamp(_uv, 0.004, 0.996) * _CellSize;
  whole = _uv * _MovieShape.xy + _MovieShape.zw;
  gl_Position = PointToScreen(_position);
}
fragment
void main() {
  vec3 color = mix(texture(_MainTex, uv + _Cells.xy).rgb, texture(_MainTex, uv + _Cells.zw).rgb, _Share);
#if QUALITY > 0
  if (_MovieBlendRate > 0.0) color = mix(color, texture(_Movie, whole).rgb, _MovieBlendRate);
#endif
  _out = vec4(color * _Bright * _FadeRate, _Glow);
}

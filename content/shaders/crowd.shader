// People before the stage: painted on flat faces of which each shows one side, and without a glow of their own.
property _MainTex clear
pass
blend one oneMinusSourceAlpha
writes color
shared
varying vec2 uv;
varying vec3 color;
vertex
void main() {
  uv = _uv;
  color = _color.rgb;
  gl_Position = PointToScreen(_position);
}
fragment
void main() {
  vec4 seen = texture(_MainTex, uv);
  _out = vec4(seen.rgb * color, seen.a);
}

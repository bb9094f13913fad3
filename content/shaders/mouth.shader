property _MainTex white
pass
cull off
shared
varying vec2 uv;
vertex
void main() {
  uv = _uv;
  gl_Position = PointToScreen(_position);
}
fragment
void main() { _out = vec4(texture(_MainTex, uv).rgb * 0.97, 0); }

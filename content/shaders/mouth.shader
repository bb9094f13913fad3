property _MainTex white
property _Ambient 1 1 1 1
property _FadeRate 1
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
void main() { _out = vec4(texture(_MainTex, uv).rgb * 0.97 * _Ambient.rgb * _FadeRate, 0); }

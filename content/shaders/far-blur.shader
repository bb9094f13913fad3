// Lies over everything that is farther away than a plane across the view.
property _MainTex black
property _ProjPosZ 0
pass
blend over
depth less
cull off
writes color
shared
varying vec2 uv;
vertex
void main() {
  uv = _uv;
  gl_Position = vec4(_position.xy, _ProjPosZ, 1);
}
fragment
void main() { _out = vec4(texture(_MainTex, uv).rgb, 1) * 0.6; }

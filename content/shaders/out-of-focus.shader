// A blurred picture over everything that is farther away than a plane across the view, or nearer.
property _MainTex black
property _ProjPosZ 0
shared
varying vec2 uv;
pass
blend over
depth less
cull off
writes color
vertex
void main() { uv = _uv; gl_Position = vec4(_position.xy, _ProjPosZ, 1); }
fragment
void main() { _out = vec4(texture(_MainTex, uv).rgb, 1) * 0.6; }
pass
blend over
depth greater
cull off
writes color
vertex
void main() { uv = _uv; gl_Position = vec4(_position.xy, _ProjPosZ, 1); }
fragment
void main() { _out = vec4(texture(_MainTex, uv).rgb, 1) * 0.6; }

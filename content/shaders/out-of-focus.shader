// A blurred picture over everything that is farther away than a plane across the view. Its alpha tells how much of it
// counts. The second pass draws blurred dancers as they are, and the last one hides the light of lamps behind them. The
// others mark in alpha nothing, what is farther away, and what is nearer.
property _MainTex black
property _ProjPosZ 0
shared
varying vec2 uv;
vec4 Soft() {
  vec4 soft = texture(_MainTex, uv);
  return vec4(soft.rgb / max(soft.a, 0.01), 1) * 0.75;
}
pass
blend over
depth less
cull off
writes color
vertex
void main() { uv = _uv; gl_Position = vec4(_position.xy, _ProjPosZ, 1); }
fragment
void main() { _out = Soft(); }
pass
blend over
depth less
cull off
writes color
vertex
void main() { uv = _uv; gl_Position = vec4(_position.xy, _ProjPosZ, 1); }
fragment
void main() { _out = texture(_MainTex, uv); }
pass
depth off
cull off
writes alpha
vertex
void main() { gl_Position = vec4(_position.xy, 0, 1); }
fragment
void main() { _out = vec4(0); }
pass
depth less
cull off
writes alpha
vertex
void main() { gl_Position = vec4(_position.xy, _ProjPosZ, 1); }
fragment
void main() { _out = vec4(1); }
pass
depth greater
cull off
writes alpha
vertex
void main() { gl_Position = vec4(_position.xy, _ProjPosZ, 1); }
fragment
void main() { _out = vec4(1); }
pass
blend over
depth off
cull off
writes color
vertex
void main() { uv = _uv; gl_Position = vec4(_position.xy, 0, 1); }
fragment
void main() { _out = vec4(0, 0, 0, texture(_MainTex, uv).a); }

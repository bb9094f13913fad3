// Gathers what shines, and blurs it across and up. The last two passes take the whole picture in place of what shines, or
// only what its alpha marks, so that nothing else runs into it.
property _MainTex black
property _Reach 1
property _Diffusion 0  // all that is bright glows too: a power, 0 without
shared
varying vec2 uv;
vec2 step_() { return 1.0 / vec2(textureSize(_MainTex, 0)); }
vec4 Blurred(vec2 way) {
  vec2 near = way * 1.3846, far = way * 3.2308;
  return texture(_MainTex, uv) * 0.2270 + (texture(_MainTex, uv + near) + texture(_MainTex, uv - near)) * 0.3162 +
         (texture(_MainTex, uv + far) + texture(_MainTex, uv - far)) * 0.0703;
}
pass
depth off
cull off
writes color alpha
vertex
void main() { uv = _uv; gl_Position = vec4(_position, 1); }
fragment
void main() {
  vec2 aside = step_();
  vec4 a = texture(_MainTex, uv + aside * vec2(-1, -1)), b = texture(_MainTex, uv + aside * vec2(1, -1));
  vec4 c = texture(_MainTex, uv + aside * vec2(-1, 1)), d = texture(_MainTex, uv + aside * vec2(1, 1));
  vec3 shining = (a.rgb * a.a + b.rgb * b.a + c.rgb * c.a + d.rgb * d.a) * 0.25;
  if (_Diffusion > 0.0) shining += 0.14 * pow((a.rgb + b.rgb + c.rgb + d.rgb) * 0.25, vec3(_Diffusion));
  _out = vec4(shining, 1);
}
pass
depth off
cull off
writes color alpha
vertex
void main() { uv = _uv; gl_Position = vec4(_position, 1); }
fragment
void main() { _out = Blurred(vec2(step_().x * _Reach, 0)); }
pass
depth off
cull off
writes color alpha
vertex
void main() { uv = _uv; gl_Position = vec4(_position, 1); }
fragment
void main() { _out = Blurred(vec2(0, step_().y * _Reach)); }
pass
depth off
cull off
writes color alpha
vertex
void main() { uv = _uv; gl_Position = vec4(_position, 1); }
fragment
void main() {
  vec2 aside = step_();
  _out = vec4((texture(_MainTex, uv + aside * vec2(-1, -1)).rgb + texture(_MainTex, uv + aside * vec2(1, -1)).rgb +
               texture(_MainTex, uv + aside * vec2(-1, 1)).rgb + texture(_MainTex, uv + aside * vec2(1, 1)).rgb) * 0.25, 1);
}
pass
depth off
cull off
writes color alpha
vertex
void main() { uv = _uv; gl_Position = vec4(_position, 1); }
fragment
vec4 Marked(vec2 at) {
  vec4 seen = texture(_MainTex, at);
  return vec4(seen.rgb * seen.a, seen.a) * 0.25;
}
void main() {
  vec2 aside = step_();
  _out = Marked(uv + aside * vec2(-1, -1)) + Marked(uv + aside * vec2(1, -1)) + Marked(uv + aside * vec2(-1, 1)) +
         Marked(uv + aside * vec2(1, 1));
}

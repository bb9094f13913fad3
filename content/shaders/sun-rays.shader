// Gathers what shines around the sun, draws it out away from there, and adds it to the picture.
property _MainTex black
property _Center 0.5 0.5 0.2 0  // and the radius in heights of the picture
property _Color 1 1 1 0.2       // alpha: how much of their own color the rays keep
property _Reach 0.1
property _Strength 1
shared
varying vec2 uv;
pass
depth off
cull off
writes color
vertex
void main() { uv = _uv; gl_Position = vec4(_position, 1); }
fragment
void main() {
  vec4 seen = texture(_MainTex, uv);
  float aside = length((uv - _Center.xy) * vec2(_PictureSize.x / _PictureSize.y, 1)) / _Center.z;
  float bright = max(seen.r, max(seen.g, seen.b)) * seen.a * (1.0 - smoothstep(0.5, 1.0, aside));
  _out = vec4(mix(_Color.rgb * bright, seen.rgb * seen.a, _Color.a) * step(0.001, bright), 1);
}
pass
depth off
cull off
writes color
vertex
void main() { uv = _uv; gl_Position = vec4(_position, 1); }
fragment
void main() {
  vec2 way = (_Center.xy - uv) * _Reach / 7.0;
  vec3 sum = vec3(0);
  for (int i = 0; i < 8; ++i) sum += texture(_MainTex, uv + way * float(i)).rgb;
  _out = vec4(sum / 8.0, 1);
}
pass
blend oneMinusTargetColor one  // never burns out
depth off
cull off
writes color
vertex
void main() { uv = _uv; gl_Position = vec4(_position, 1); }
fragment
void main() { _out = vec4(texture(_MainTex, uv).rgb * _Strength, 0); }

property _Color 0 0 0 0.4
property _Soft 0.55
property _ShaftTex white  // how far a lamp shines before it meets somebody
property _ShaftMatrix matrix
pass
blend oneMinusTargetColor oneMinusSourceAlpha  // light never burns a floor out
writes color
cull off
shared
varying vec2 place;
#if QUALITY > 2
varying vec4 seen;
#endif
vertex
void main() {
  place = _position.xz;
#if QUALITY > 2
  seen = _ShaftMatrix * vec4(PointToWorld(_position), 1);
#endif
  gl_Position = PointToScreen(_position);
}
fragment
void main() {
  _out = _Color * (1.0 - smoothstep(_Soft, 1.0, length(place)));
#if QUALITY > 2
  vec2 at = seen.xy / max(seen.w, 0.001);
  float free = 0.0;
  for (int i = 0; i < 4; ++i)
    free += smoothstep(0.92, 0.96, texture(_ShaftTex, at + vec2(i & 1, i >> 1) * 0.008 - 0.004).r / max(seen.z, 0.001));
  _out *= mix(0.25, 1.0, free * 0.25);
#endif
}

// The light of a lamp in the picture of the floor from above.
property _Color 0 0 0 0
property _Soft 0.55
property _ShapeTex white
property _gFloorArea 0 0 0 0
property _ShaftTex white  // how far a lamp shines before it meets somebody
property _ShaftMatrix matrix
pass
blend oneMinusTargetColor one  // light never burns a floor out
writes color
depth off
cull off
shared
varying vec2 place;
#if QUALITY > 2
varying vec4 seen;
#endif
vertex
void main() {
  vec3 at = PointToWorld(_position);
  place = _position.xz;
#if QUALITY > 2
  seen = _ShaftMatrix * vec4(at, 1);
#endif
  gl_Position = vec4((at.xz - _gFloorArea.xy) * _gFloorArea.zw * 2.0 - 1.0, 0, 1);
}
fragment
void main() {
  _out = _Color * texture(_ShapeTex, place * 0.5 + 0.5).r * (1.0 - smoothstep(_Soft, 1.0, length(place)));
#if QUALITY > 2
  vec2 at = seen.xy / max(seen.w, 0.001);
  float free = 0.0;
  for (int i = 0; i < 4; ++i)
    free += smoothstep(0.92, 0.96, texture(_ShaftTex, at + vec2(i & 1, i >> 1) * 0.008 - 0.004).r / max(seen.z, 0.001));
  _out *= mix(0.25, 1.0, free * 0.25);
#endif
}

property _Color 0 0 0 0.4
property _Soft 0.55
property _ShapeTex white
property _Floor 0 0       // where the floor begins, and how much of it is a metre; 0 where the light lies within it
property _gFloorTex white  // half its width, from there towards the audience
property _ShaftTex white  // how far a lamp shines before it meets somebody
property _ShaftMatrix matrix
pass
blend oneMinusTargetColor oneMinusSourceAlpha  // light never burns a floor out
writes color
cull off
shared
varying vec2 place;
varying vec2 spot;
#if QUALITY > 2
varying vec4 seen;
#endif
vertex
void main() {
  place = _position.xz;
  spot = PointToWorld(_position).xz;
#if QUALITY > 2
  seen = _ShaftMatrix * vec4(PointToWorld(_position), 1);
#endif
  gl_Position = PointToScreen(_position);
}
fragment
void main() {
  _out = _Color * texture(_ShapeTex, place * 0.5 + 0.5).r * (1.0 - smoothstep(_Soft, 1.0, length(place)));
  if (_Floor.y > 0.0)
    _out *= smoothstep(0.0, 0.08, texture(_gFloorTex, vec2((spot.y - _Floor.x) * _Floor.y, 0.5)).r - abs(spot.x));
#if QUALITY > 2
  vec2 at = seen.xy / max(seen.w, 0.001);
  float free = 0.0;
  for (int i = 0; i < 4; ++i)
    free += smoothstep(0.92, 0.96, texture(_ShaftTex, at + vec2(i & 1, i >> 1) * 0.008 - 0.004).r / max(seen.z, 0.001));
  _out *= mix(0.25, 1.0, free * 0.25);
#endif
}

// Its soft light is baked into the corners. The evening gives one tint to what is near and another to what is far.
property _MainTex white
property _TintNear 1 1 1 1
property _TintFar 1 1 1 1
property _Glow 0
property _Dusk 0  // how much of the evening lies over the horizon
pass
shared
varying vec2 uv;
varying vec3 color;
vertex
void main() {
  vec3 place = PointToWorld(_position);
  uv = _uv;
  color = _color.rgb * mix(_TintNear.rgb, _TintFar.rgb, smoothstep(3.0, 22.0, distance(place, _CameraPosition)));
  color *= mix(vec3(1), mix(vec3(1.75, 1.12, 0.86), vec3(0.8, 0.86, 1.12), smoothstep(0.0, 16.0, place.y)), _Dusk);
  gl_Position = _ViewProjection * vec4(place, 1);
}
fragment
void main() {
  _out = vec4(texture(_MainTex, uv).rgb * color, 0);
#if QUALITY > 1
  _out.a = _Glow * smoothstep(0.55, 0.9, max(_out.r, _out.g));
#endif
}

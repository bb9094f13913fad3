// Its soft light is baked into the corners. The evening gives one tint to what is near and another to what is far.
property _MainTex white
property _TintNear 1 1 1 1
property _TintFar 1 1 1 1
property _Glow 0
property _WithoutGlow 1.2  // how bright it is with a low quality, which has no glow; 1 in rooms, which never glow
property _Dusk 0  // how much of the evening lies over the horizon
property _gWashTex clear  // light on steps and walls, from left to right; only stages have it
keyword PALETTE  // each face has one color of the texture, or a few that change evenly: its corners know them
pass
shared
varying vec3 color;
#ifndef PALETTE
varying vec2 uv;
#endif
// Bright walls keep their color in the light, and stay calmer than what is before them.
vec3 Washed(vec3 it, float across, float lit) {
  vec4 light = textureLod(_gWashTex, vec2(across, 0.5), 0.0) * lit;
  it += light.rgb * (0.26 + 1.5 * it);
  return it / (1.0 + light.a * max(max(max(it.r, it.g), it.b) - 0.62, 0.0));
}
vertex
void main() {
  vec3 place = PointToWorld(_position);
  color = _color.rgb * mix(_TintNear.rgb, _TintFar.rgb, smoothstep(3.0, 22.0, distance(place, _CameraPosition)));
  color *= mix(vec3(1), mix(vec3(1.75, 1.12, 0.86), vec3(0.8, 0.86, 1.12), smoothstep(0.0, 16.0, place.y)), _Dusk);
  float lit = smoothstep(-2.6, -3.8, place.z) * smoothstep(-8.0, -6.5, place.z) * smoothstep(-0.5, 0.0, place.y);
  lit *= 1.0 - smoothstep(0.5, 5.0, place.y);
#if QUALITY < 2
  color *= _WithoutGlow;
#endif
#ifdef PALETTE
  color *= textureLod(_MainTex, _uv, 0.0).rgb;
  color = Washed(color, place.x / 12.0 + 0.5, lit);
#else
  uv = _uv;
#endif
  gl_Position = _ViewProjection * vec4(place, 1);
}
fragment
void main() {
  _out = vec4(color, 0);
#ifndef PALETTE
  _out.rgb *= texture(_MainTex, uv).rgb;
#endif
#if QUALITY > 1
  _out.a = _Glow * smoothstep(0.55, 0.9, max(_out.r, _out.g));
#endif
}

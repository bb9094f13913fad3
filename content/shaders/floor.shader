// A polished floor: like the rest of the stage, with the light of its lamps, and with what a mirror shows in it. One sees
// more of it from a low place.
property _MainTex white
property _TintNear 1 1 1 1
property _TintFar 1 1 1 1
property _Polish 0.5
property _gFloorLights black  // of all lamps, from above
property _gFloorArea 0 0 0 0  // its corner, and pictures for each metre
property _gReflection 0
property _gReflectionTexture black
pass
shared
varying vec2 place;  // in the picture of the lights
varying vec3 color;
varying float polish;
vertex
void main() {
  vec3 at = PointToWorld(_position), way = _CameraPosition - at;
  place = (at.xz - _gFloorArea.xy) * _gFloorArea.zw;
  color = textureLod(_MainTex, _uv, 0.0).rgb * _color.rgb * mix(_TintNear.rgb, _TintFar.rgb, smoothstep(3.0, 22.0, length(way)));
#if QUALITY < 2
  // In place of a reflection. One on light wood would be darker than the wood.
  float gleam = _Polish * (0.2 + smoothstep(0.5, 0.0, normalize(way).y)), brightest = max(max(color.r, color.g), color.b);
  color *= 1.0 + gleam * mix(1.0, -0.25, smoothstep(0.6, 0.8, brightest));
#endif
  polish = _gReflection * _Polish * (1.0 - 0.65 * normalize(way).y);
  gl_Position = _ViewProjection * vec4(at, 1);
}
fragment
void main() {
  vec3 floorColor = min(color, 1.0);
#if QUALITY > 1
  vec2 at = gl_FragCoord.xy * _PictureSize.zw, step_ = vec2(0, 1.2) / vec2(textureSize(_gReflectionTexture, 0));
  at.x = 1.0 - at.x;
  vec3 seen = texture(_gReflectionTexture, at).rgb * 0.4 +
              (texture(_gReflectionTexture, at + step_).rgb + texture(_gReflectionTexture, at - step_).rgb) * 0.3;
  floorColor = mix(floorColor, seen, polish);
#endif
  _out = vec4(floorColor + texture(_gFloorLights, place).rgb * (1.0 - floorColor), 0);
}

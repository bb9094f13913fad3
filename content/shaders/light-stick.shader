// The light sticks of an audience. A row of `_InfoTex` tells how the people of an area swing: for each of eight groups,
// where the stick points and where the hand is. The last pixel is the color that all are asked to show, and how strongly.
property _InfoTex black
property _Bright 0.95
property _Width 0.025
property _Height 0.32
property _Arm 0.4  // metres from the elbow to the hand
pass
blend over
writes color alpha
cull off
shared
varying vec3 color;
varying vec2 place;
vertex
void main() {
  ivec2 at = ivec2(int(_uv0.z) * 2, int(_uv0.w));
  vec4 up = texelFetch(_InfoTex, at, 0), wanted = texelFetch(_InfoTex, ivec2(16, at.y), 0);
  vec3 move = texelFetch(_InfoTex, at + ivec2(1, 0), 0).xyz;
  color = mix(_color.rgb, wanted.rgb, wanted.a) * _Bright;
  // Some swing farther than others, and nobody holds his stick quite straight.
  vec3 along = normalize(vec3(up.x * (0.7 + 0.5 * _uv1.x) + 0.2 * _uv1.y, up.y, up.z));
  vec3 hand = PointToWorld(_position) + move * (0.6 + 0.6 * _uv1.x);
  hand += (along - vec3(0, 1, 0)) * _Arm * (1.0 - up.w) + vec3(0, 0.35 + 0.1 * _uv1.y, 0);
  vec3 side = normalize(cross(along, _CameraPosition - hand));
  place = vec2(_uv0.x * 2.0 - 1.0, _uv0.y);
  gl_Position = _ViewProjection * vec4(hand + along * _Height * _uv0.y + side * _Width * place.x, 1);
}
fragment
void main() {
  float half_ = 0.5 * _Height / _Width;  // the length in widths; both ends are round
  float edge = length(vec2(place.x, max((abs(place.y - 0.5) * 2.0 - 1.0) * half_ + 1.0, 0.0)));
  if (edge > 1.0) discard;
  _out = vec4(mix(color, vec3(1), 0.4 * (1.0 - min(edge * edge * 2.0, 1.0))), 1) * (1.0 - smoothstep(0.6, 1.0, edge));
}

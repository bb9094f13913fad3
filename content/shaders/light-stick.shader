// Sticks that swing once in two beats, each with the small delay of whoever holds it.
property _Beat 0
property _Color0 1 0.302 0.369 1
property _Color1 1 0.788 0.18 1
property _Color2 0.09 0.58 0.722 1
property _Color3 1 0.616 0.706 1
property _Color4 0.184 0.796 0.643 1
property _Color5 0.184 0.796 0.643 1
property _Bright 0.75
property _Glow 0.5
pass
blend over
writes color alpha
cull off
shared
varying vec3 color;
varying vec2 place;
vertex
void main() {
  vec4 colors[6] = vec4[6](_Color0, _Color1, _Color2, _Color3, _Color4, _Color5);
  color = colors[int(_uv0.w + 0.5)].rgb * _Bright;
  float angle = sin((_Beat - _uv0.z * 0.16) * 3.14159) * 0.5 + (_uv0.z - 0.5) * 0.7;
  vec3 along = vec3(sin(angle), cos(angle), 0), hand = PointToWorld(_position);
  vec3 side = normalize(cross(along, _CameraPosition - hand));
  place = _uv0.xy;
  gl_Position = _ViewProjection * vec4(hand + along * (0.35 + 0.24 * _uv0.y) + side * _uv0.x * 0.02, 1);
}
fragment
void main() { _out = vec4(color, 1) * (1.0 - smoothstep(0.6, 1.0, abs(place.x))); }

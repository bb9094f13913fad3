// Figures in a polished floor at the height 0. Each corner is mirrored, but takes the depth of the floor where it is
// seen, so that whatever stands before the floor hides it.
property _MainTex white
property _Strength 0.2
property _Height 1.3
property _Front 4.6  // where the floor ends
pass
blend over
writes color depth
depth less
cull front
shared
varying vec2 uv;
varying float strength;
vertex
void main() {
  vec3 place = PointToWorld(_position);
  uv = _uv;
  strength = _Strength * max(1.0 - place.y / _Height, 0.0);
  place.y = -max(place.y, 0.001);
  vec3 onFloor = mix(place, _CameraPosition, place.y / (place.y - _CameraPosition.y));
  strength *= 1.0 - smoothstep(_Front - 0.8, _Front, onFloor.z);
  vec4 floorPlace = _ViewProjection * vec4(onFloor, 1);
  gl_Position = _ViewProjection * vec4(place, 1);
  gl_Position.z = (floorPlace.z / floorPlace.w - 0.00002) * gl_Position.w;
}
fragment
void main() {
  if (strength < 0.004) discard;  // it would leave its depth in the air
  _out = vec4(texture(_MainTex, uv).rgb, 1) * strength;
}

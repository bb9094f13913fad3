// Figures laid on the floor along the light. All their triangles get the depth of the floor at their pixel, so the first
// one is seen and the others are not.
property _LightVector 0 -1 0 0.012  // down by one metre; and the height of the floor
property _PlaneDepth 0 0 0 0
property _Strength 0.14
pass
blend over
writes color depth
depth less
cull back
vertex
void main() {
  vec3 place = PointToWorld(_position);
  place += _LightVector.xyz * max(place.y - _LightVector.w, 0.0);
  gl_Position = _ViewProjection * vec4(place.x, _LightVector.w, place.z, 1);
}
fragment
void main() {
  vec2 at = gl_FragCoord.xy * _PictureSize.zw * 2.0 - 1.0;
  gl_FragDepth = 0.5 + 0.5 * (dot(_PlaneDepth.xy, at) + _PlaneDepth.z);
  _out = vec4(0, 0, 0, _Strength);
}

// A thin beam, soft at its sides and fading on its way. Far away it stays wide enough to be an even line.
property _BeamColor 1 1 1 1
property _Length 50
pass
blend one one zero one
writes color alpha
cull back
shared
varying vec3 normal;
varying vec3 toCamera;
varying vec2 strength;
varying vec3 color;
vertex
void main() {
  vec3 place = PointToWorld(_position);
  float distance_ = distance(place, _CameraPosition), radius = length(_normal), pixel = distance_ * _PictureSize.w / _Projection[1].y;
  float wider = max(1.0, 1.6 * pixel / radius);
  normal = NormalToWorld(_normal);
  place += normal * radius * (wider - 1.0);
  toCamera = _CameraPosition - place;
  strength = vec2(1.0 - _position.z / _Length, max(1.0 / wider, 0.35));
  color = _color.rgb * _BeamColor.rgb * _BeamColor.a;
  gl_Position = _ViewProjection * vec4(place, 1);
}
fragment
void main() {
  float middle = abs(dot(normalize(normal), normalize(toCamera)));
  _out = vec4(color * middle * middle * strength.x * strength.y, 0);
}

// White, iris and highlight within the white, lashes: cells of one picture on top of each other.
property _MainTex clear
property _Cells 0 0 0 0.285
property _Pupil 0 -0.43 0 -0.14
property _PupilTurn 1 0  // cosine and sine of its angle, over its size
property _Middle 0.301270 0.636230  // of an iris, in its cell
property _Open 1
property _Ambient 1 1 1 1
property _FadeRate 1
property _gEyeDirectionalColor 1 1 1 1
property _gEyeAmbientColor 0 0 0 0
property _gEyeHighLightColor 1 1 1 1
property _Nearer 0.002
pass
blend over
writes color
cull off
shared
varying vec2 uv;
vertex
void main() {
  vec3 place = PointToWorld(_position);
  uv = _uv;
  gl_Position = _ViewProjection * vec4(place + normalize(_CameraPosition - place) * _Nearer, 1);
}
fragment
void main() {
  vec4 color = texture(_MainTex, uv + _Cells.xy) * _Open;
  float inside = color.a;
  const vec2 half_ = vec2(101, 72) / 1024.0;
  vec2 turned = mat2(_PupilTurn.x, _PupilTurn.y, -_PupilTurn.y, _PupilTurn.x) * (uv - _Middle);
  vec2 isIn = step(abs(turned), half_);
  vec4 iris = texture(_MainTex, turned + _Middle + _Pupil.xy) * inside * isIn.x * isIn.y, shine = texture(_MainTex, uv + _Pupil.zw) * inside * _gEyeHighLightColor;
  color = iris + color * (1.0 - iris.a);
  color = shine + color * (1.0 - shine.a);
  vec4 lashes = texture(_MainTex, uv + _Cells.zw);
  _out = (lashes + color * (1.0 - lashes.a)) * vec4(_Ambient.rgb * (_gEyeDirectionalColor.rgb + _gEyeAmbientColor.rgb) * _FadeRate, 1);
}

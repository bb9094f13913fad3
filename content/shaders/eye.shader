// White, iris and highlight within the white, lashes: cells of one picture on top of each other. Corners of the right eye
// are green.
property _MainTex clear
property _LeftCells 0 0 0 0.285
property _RightCells 0 0 0 0.285
property _LeftPupil 0 -0.43 0 -0.14
property _RightPupil 0 -0.43 0 -0.14
property _LeftIris 1 0 1  // cosine and sine of its angle, over its size; 0: the eye is closed
property _RightIris 1 0 1
property _Middle 0.301270 0.636230  // of an iris, in its cell
property _Ambient 1 1 1 1
property _FadeRate 1
property _gEyeDirectionalColor 1 1 1 1
property _gEyeAmbientColor 0 0 0 0
property _gEyeHighLightColor 1 1 1 1
pass
blend over
writes color
cull off
shared
varying vec2 uv;
flat varying vec4 cells;
flat varying vec4 pupil;
flat varying vec3 iris;
vertex
void main() {
  bool isRight = _color.g > 0.5;
  cells = isRight ? _RightCells : _LeftCells;
  pupil = isRight ? _RightPupil : _LeftPupil;
  iris = isRight ? _RightIris : _LeftIris;
  vec3 place = PointToWorld(_position);
  uv = _uv;
  gl_Position = _ViewProjection * vec4(place + normalize(_CameraPosition - place) * 0.002, 1);
}
fragment
void main() {
  vec4 color = texture(_MainTex, uv + cells.xy) * iris.z;
  float inside = color.a;
  const vec2 half_ = vec2(101, 72) / 1024.0;
  vec2 turned = mat2(iris.x, iris.y, -iris.y, iris.x) * (uv - _Middle);
  vec2 isIn = step(abs(turned), half_);
  vec4 seen = texture(_MainTex, turned + _Middle + pupil.xy) * inside * isIn.x * isIn.y, shine = texture(_MainTex, uv + pupil.zw) * inside * _gEyeHighLightColor;
  color = seen + color * (1.0 - seen.a);
  color = shine + color * (1.0 - shine.a);
  vec4 lashes = texture(_MainTex, uv + cells.zw);
  _out = (lashes + color * (1.0 - lashes.a)) * vec4(_Ambient.rgb * (_gEyeDirectionalColor.rgb + _gEyeAmbientColor.rgb) * _FadeRate, 1);
}

// Brows and cheeks: a cell of a picture, a little nearer to the camera than the skin, or than the fringe.
property _MainTex clear
property _Cell 0 0 0 0
property _Strength 1
property _Ambient 1 1 1 1
property _FadeRate 1
property _Nearer 0.001
pass
blend over
writes color
cull off
shared
varying vec2 uv;
vertex
void main() {
  vec3 place = PointToWorld(_position);
  uv = _uv + _Cell.xy;
  gl_Position = _ViewProjection * vec4(place + normalize(_CameraPosition - place) * _Nearer, 1);
}
fragment
void main() { _out = texture(_MainTex, uv) * _Strength * vec4(_Ambient.rgb * _FadeRate, 1); }

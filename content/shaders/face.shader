// What is painted on a face: the mouth in plain colors, cheeks and brows from cells of a picture. A corner of a mouth has
// its color and the alpha 1. Others have the alpha 0, and are red on the left brow, green on the right one, and blue on
// the cheeks. Brows lie over the fringe, cheeks right above the skin.
property _MainTex clear
property _Brows 0 0 0 0  // how far their cells are from the first one: of the left one, and of the right one
property _Cheeks 0  // how much she blushes
property _Ambient 1 1 1 1
property _FadeRate 1
pass
blend over
writes color
cull off
shared
varying vec2 uv;
varying vec4 mouth;
varying float strength;
vertex
void main() {
  vec3 mark = _color.rgb * (1.0 - _color.a);
  uv = _uv + mark.r * _Brows.xy + mark.g * _Brows.zw;
  mouth = vec4(_color.rgb * 0.97, 1) * _color.a;
  strength = mark.r + mark.g + mark.b * _Cheeks;
  vec3 place = PointToWorld(_position);
  place += normalize(_CameraPosition - place) * (0.03 * (mark.r + mark.g) + 0.001 * mark.b);
  gl_Position = strength + mouth.a > 0.0 ? _ViewProjection * vec4(place, 1) : vec4(0);
}
fragment
void main() { _out = (texture(_MainTex, uv) * strength + mouth) * vec4(_Ambient.rgb * _FadeRate, 1); }

// Paper in the light of the stage.
property _MainTex white
property _TintNear 1 1 1 1
pass
blend over
writes color
cull off
shared
varying vec2 uv;
varying vec4 color;
vertex
void main() {
  uv = _uv;
  color = vec4(_color.rgb * _TintNear.rgb, 1) * _color.a;
  gl_Position = PointToScreen(_position);
}
fragment
void main() { _out = texture(_MainTex, uv) * color; }

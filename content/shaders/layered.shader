// A picture with a part of the same texture lying on it, like a face on a head. Both fade as one, so that nothing of the
// lower one shows through. _uv2.xy is the place of the upper one in the texture, or negative where there is none.
property _MainTex white
pass
blend over
depth off
writes color alpha
cull off
shared
varying vec2 uv;
varying vec2 upper;
varying vec4 color;
vertex
void main() {
  uv = _uv;
  upper = _uv2.xy;
  color = vec4(_color.rgb * _color.a, _color.a);
  gl_Position = PointToScreen(_position);
}
fragment
void main() {
  vec4 seen = texture(_MainTex, uv);
  if (upper.x >= 0.0) {
    vec4 over = texture(_MainTex, upper);
    seen = over + seen * (1.0 - over.a);
  }
  _out = seen * color;
}

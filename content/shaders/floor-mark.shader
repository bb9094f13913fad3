property _Color 0 0 0 0.4
property _Soft 0.55
pass
blend over
writes color
cull off
shared
varying vec2 place;
vertex
void main() {
  place = _position.xz;
  gl_Position = PointToScreen(_position);
}
fragment
void main() { _out = _Color * (1.0 - smoothstep(_Soft, 1.0, length(place))); }

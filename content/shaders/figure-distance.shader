// The distance of figures from a lamp, in lengths of its cone.
property _ShaftMatrix matrix
pass
writes color depth
cull back
shared
varying float far;
vertex
void main() {
  vec4 seen = _ShaftMatrix * vec4(PointToWorld(_position), 1);
  far = seen.z;
  gl_Position = vec4(seen.xy * 2.0 - seen.w, (seen.z * 2.0 - 1.0) * seen.w, seen.w);
}
fragment
void main() { _out = vec4(far); }

// Light in the air, fading where its cone is seen edge-on. Only the far side is drawn: it never veils a face.
property _MainTex white
property _Color 1 1 1 1
property _Strength 1
pass
blend add
writes color
cull front
shared
varying vec2 uv;
#if QUALITY > 1
varying vec3 normal;
varying vec3 toCamera;
#else
varying vec3 color;
#endif
vec3 Seen(vec3 n, vec3 way) {
  return _Color.rgb * smoothstep(0.0, 0.9, abs(dot(normalize(n), normalize(way)))) * _Strength;
}
vertex
void main() {
  vec3 place = PointToWorld(_position), n = VectorToWorld(_normal), way = _CameraPosition - place;
  uv = _uv;
#if QUALITY > 1
  normal = n;
  toCamera = way;
#else
  color = Seen(n, way);
#endif
  gl_Position = _ViewProjection * vec4(place, 1);
}
fragment
void main() {
#if QUALITY > 1
  vec3 color = Seen(normal, toCamera);
#endif
  _out = vec4(texture(_MainTex, uv).rgb * color, 0);
}

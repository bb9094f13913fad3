// Light in the air, fading where its cone is seen edge-on. Only the far side is drawn: it never veils a face.
property _MainTex white
property _Color 1 1 1 1
property _Strength 1
property _RandomRate 0.2  // how uneven the light is around the axis
property _ShaftTex white  // how far the lamp shines before it meets somebody
property _ShaftMatrix matrix
pass
blend oneMinusTargetColor one  // crossing beams never burn out
writes color
cull front
shared
varying vec2 uv;
varying float strength;
#if QUALITY > 2
varying vec3 normal;
varying vec3 toCamera;
varying vec3 place;
#else
varying vec3 color;
#endif
vec3 Seen(vec3 n, vec3 way) {
  return _Color.rgb * smoothstep(0.0, 0.9, abs(dot(normalize(n), normalize(way)))) * _Strength;
}
vertex
void main() {
#if QUALITY < 3
  const float length_ = 0.87;  // the rest is hardly seen
#else
  const float length_ = 1.0;
#endif
  vec3 at = PointToWorld(_position * length_), n = VectorToWorld(_normal), way = _CameraPosition - at;
  uv = _uv;
  strength = _color.a * (1.0 - _RandomRate * fract(sin(fract(uv.x) * 911.0) * 437.0));
#if QUALITY < 3
  strength *= textureLod(_MainTex, vec2(0.5, 1), 0.0).a;  // next to the lamp
#endif
#if QUALITY > 2
  normal = n;
  toCamera = way;
  place = at;
#else
  color = Seen(n, way);
#endif
  gl_Position = _ViewProjection * vec4(at, 1);
}
fragment
void main() {
#if QUALITY > 2
  vec3 color = Seen(normal, toCamera);
  // Looks through the beam towards the camera, and counts where the light comes through.
  vec3 way = normalize(toCamera) * 0.14;
  float free = 0.0;
  for (int i = 0; i < 8; ++i) {
    vec4 seen = _ShaftMatrix * vec4(place + way * float(i), 1);
    free += step(seen.z, texture(_ShaftTex, seen.xy / max(seen.w, 0.001)).r + 0.005);
  }
  color *= 0.25 + 0.75 * free / 8.0;
  _out = vec4(texture(_MainTex, uv).rgb * color * strength, 0);
#else
  // The texture fades like this.
  float far = 1.0 - uv.y;
  _out = vec4(color * strength * min(max(1.06 - 2.02 * far, 0.59 - 0.5 * far), 1.35 - 1.35 * far), 0);
#endif
}

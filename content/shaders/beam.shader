// Light in the air, fading where its cone is seen edge-on.
property _MainTex white
property _Color 1 1 1 1
property _Strength 0.4
pass
blend add
writes color
cull off
shared
varying vec2 uv;
varying vec3 normal;
varying vec3 toCamera;
vertex
void main() {
  vec3 place = PointToWorld(_position);
  uv = _uv;
  normal = VectorToWorld(_normal);
  toCamera = _CameraPosition - place;
  gl_Position = _ViewProjection * vec4(place, 1);
}
fragment
void main() {
  float facing = abs(dot(normalize(normal), normalize(toCamera)));
  _out = vec4(texture(_MainTex, uv).rgb * _Color.rgb * smoothstep(0.0, 0.9, facing) * _Strength, 0);
}

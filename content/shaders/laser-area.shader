// The sheet of light between beams, with haze that drifts through it.
property _AreaColor 1 1 1 1
property _AreaParameter 0.5 20 0 0  // how soon it fades, and its length
property _FogTex white
property _FogParameter 3 1.7 0 0  // scale, and how far the haze has come
pass
blend oneMinusTargetColor one zero one  // what is behind keeps its colors
writes color alpha
cull off
shared
varying float strength;
varying vec2 uv;
vertex
void main() {
  vec3 place = PointToWorld(vec3(0)) + VectorToWorld(_tangent.xyz) * _AreaParameter.y * _tangent.w;
  strength = pow(_uv.x, 0.5 + 2.0 * _AreaParameter.x) * sin(_uv.y * 3.14159);
  gl_Position = _ViewProjection * vec4(place, 1);
  uv = place.xz * 0.04 * _FogParameter.xy + vec2(place.y * 0.05, _FogParameter.z);
}
fragment
void main() {
  float haze = texture(_FogTex, uv).r;
  _out = vec4(_AreaColor.rgb * _AreaColor.a * strength * haze * 0.45, 0);
}

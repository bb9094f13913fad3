// Where a picture is still to come: five pale lines. One wave of color runs over those of the whole screen.
// _uv2.xy is the size of the place in units, with a negative width where the picture is missing: then a rest stands there.
property _Wave 0
pass
blend over
depth off
writes color alpha
cull off
shared
varying vec2 place;  // from the middle
varying vec2 size;
varying vec4 color;
varying float isMissing;
vertex
void main() {
  size = abs(_uv2.xy);
  place = (_uv - 0.5) * size;
  color = _color;
  isMissing = step(_uv2.x, 0.0);
  gl_Position = PointToScreen(_position);
}
fragment
const vec3 paper = vec3(0.933, 0.973, 0.969), pale = vec3(0.827, 0.894, 0.902), ink = vec3(0.298, 0.42, 0.459);
const vec3 lines[5] = vec3[5](vec3(1.0, 0.302, 0.369), vec3(1.0, 0.616, 0.706), vec3(1.0, 0.788, 0.18),
                              vec3(0.184, 0.796, 0.631), vec3(0.09, 0.58, 0.722));
float Box(vec2 from, vec2 half_, float radius) {
  vec2 over = abs(from) - half_ + radius;
  return length(max(over, 0.0)) + min(max(over.x, over.y), 0.0) - radius;
}
void main() {
  float pixel = max(length(vec2(dFdx(place.x), dFdy(place.x))), 1e-4);
  float side = min(size.x, size.y);
  float pitch = min(side * 0.075, 10.0), reach = min(size.x * 0.5 - side * 0.16, 118.0);
  vec3 seen = paper;
  for (int i = 0; i < 5; ++i) {
    float line = Box(place - vec2(0, float(2 - i) * pitch), vec2(reach, pitch * 0.2), pitch * 0.2);
    vec2 at = gl_FragCoord.xy * _PictureSize.zw;
    float passed = 0.25 + 0.5 * at.x - 0.08 * at.y + 0.015 * float(i) - _Wave;
    float wave = (1.0 - isMissing) * smoothstep(0.16, 0.0, abs(passed));
    seen = mix(seen, mix(pale, lines[i], wave * 0.6), clamp(0.5 - line / pixel, 0.0, 1.0));
  }
  float rest = Box(place - vec2(0, pitch * 0.7), vec2(pitch, pitch * 0.5), pitch * 0.2);
  seen = mix(seen, ink, isMissing * clamp(0.5 - rest / pixel, 0.0, 1.0));
  float radius = side < 400.0 ? min(side * 0.12, 20.0) : 0.0;
  float alpha = color.a * (radius > 0.0 ? clamp(0.5 - Box(place, size * 0.5, radius) / pixel, 0.0, 1.0) : 1.0);
  _out = vec4(seen * color.rgb * alpha, alpha);
}

// Skin, hair and clothes in two tones. Corners darker than .6 lie in the shade, white ones have only the lamp.
property _MainTex white
property _ToLight -0.44 0.42 0.794
property _TintNear 1 1 1 1
property _Edge 0.45 0.49
property _Rim 0.12 0.12 0.13
property _HairLight 0 0  // how far the shine of hair is from its middle, and how strong it is
property _Ambient 1 1 1 1
property _FadeRate 1
property _gToonDirectionalColor0 1 1 1 1  // of the light on all characters
property _gToonAmbientColor0 1 1 1 1      // of the shade on clothes and hair
property _gToonAmbientColor1 1 1 1 1      // and on skin
property _LampColor 0 0 0  // of the lamp in whose cone she stands
property _LampPlace 0 0 0
property _LampWay 0 -1 0 0.1  // and the radius of the cone at one metre
property _gRimLightPower 3
property _gToonTexture white  // from shade to light: clothes and hair, and skin above them
property _gHairTexture black  // from below to above: the band of light in her hair
property _HairLightVector1 0 1 0  // the way up from her head
keyword HAIR
pass
shared
varying vec2 uv;
varying vec2 light;  // and how much of an edge shines
#if QUALITY < 2
flat varying vec3 shades[2];  // of cold colors, and of warm ones
flat varying vec3 lights[2];
#endif
#if QUALITY > 0
varying vec3 shine;  // how far it faces the camera, from where on an edge shines, and the light of the lamp
#if QUALITY > 1 && defined(HAIR)
varying vec2 band;  // the place in the band of light, and how clearly it is seen
#endif
#endif
vertex
void main() {
  vec3 place = PointToWorld(_position), n = normalize(VectorToWorld(_normal));
  uv = _uv;
#ifdef HAIR
  const vec2 rise = vec2(0.15, 0.65);  // strands that hang would be striped
#else
  const vec2 rise = vec2(-0.1, 0.5);
#endif
  light = vec2(dot(n, _ToLight) * 0.5 + 0.5 + (_color.r - 1.0) * 2.0,
               smoothstep(rise.x, rise.y, n.y + 0.3 * dot(n, _ToLight)) * smoothstep(0.6, 1.0, _color.r));
#if QUALITY < 2
  vec3 all = _Ambient.rgb * _FadeRate;
  shades[0] = vec3(0.80, 0.88, 0.93) * mix(vec3(1), _TintNear.rgb, 0.5) * _gToonAmbientColor0.rgb * all;
  shades[1] = vec3(0.97, 0.82, 0.80) * mix(vec3(1), _TintNear.rgb, 0.25) * _gToonAmbientColor1.rgb * all;
  lights[0] = mix(vec3(0.97, 0.965, 0.95), _TintNear.rgb, 0.2) * _gToonDirectionalColor0.rgb * all;
  lights[1] = mix(vec3(0.97, 0.965, 0.95), _TintNear.rgb, 0.1) * _gToonDirectionalColor0.rgb * all;
#endif
#if QUALITY > 0
  vec3 toCamera = normalize(_CameraPosition - place);
  shine.x = dot(n, toCamera);
  shine.y = min(pow(0.40 / max(light.y, 0.01), 1.0 / max(_gRimLightPower, 0.01)), 1.3);
#if QUALITY > 1 && defined(HAIR)
  // It lies where the hair faces the camera from above. Seen from there, it would be a ring round the crown.
  band = vec2(dot(n, normalize(_HairLightVector1.xyz + 0.75 * toCamera)),
              1.0 - smoothstep(0.5, 0.85, dot(_HairLightVector1.xyz, toCamera)));
#endif
  vec3 fromLamp = place - _LampPlace;
  float depth = max(dot(fromLamp, _LampWay.xyz), 0.01);
  float aside = length(fromLamp - _LampWay.xyz * depth) / (depth * _LampWay.w);
  shine.z = (1.0 - smoothstep(0.7, 1.2, aside)) * clamp(0.5 - 0.8 * dot(n, normalize(fromLamp)), 0.0, 1.0);
#endif
  gl_Position = _ViewProjection * vec4(place, 1);
}
fragment
float Box(vec2 away, vec2 size) {
  vec2 isIn = clamp((size + 0.006 - abs(away)) / 0.012, 0.0, 1.0);
  return isIn.x * isIn.y;
}
void main() {
  vec3 color = texture(_MainTex, uv).rgb;
#ifdef HAIR
  if (_HairLight.y > 0.0 && uv.y > 0.505) {
    vec2 at = uv - vec2(0, _HairLight.x);
    color += _HairLight.y * max(Box(at - vec2(0.364, 0.788), vec2(0.064, 0.031)), 0.8 * Box(at - vec2(0.598, 0.793), vec2(0.041, 0.018)));
  }
#endif
  float isWarm = clamp((color.r - color.b) * 7.0, 0.0, 1.0);
#if QUALITY > 0
  vec3 most = _Ambient.rgb * _FadeRate;
  float edge = 1.0 - abs(shine.x);  // strands of hair also show their inner sides
#endif
#if QUALITY < 2
  // As below, with the colors of light and shade from the corners.
  float soft = 0.07 * isWarm * step(0.72, color.b);
  float isLit = clamp((light.x - _Edge.x + soft) / (_Edge.y - _Edge.x + soft), 0.0, 1.0);
  color *= mix((0.5 + 0.5 * color) * mix(shades[0], shades[1], isWarm), mix(lights[0], lights[1], isWarm), isLit);
#else
  vec3 shade = color * mix(color, vec3(1), 0.5) * mix(vec3(0.80, 0.88, 0.93), vec3(0.97, 0.82, 0.80), isWarm);
  // The evening colors clothes more than skin, the shade more than the light, and nothing is ever quite white.
  shade *= mix(vec3(1), _TintNear.rgb, 0.5 - 0.25 * isWarm);
  color *= mix(vec3(0.97, 0.965, 0.95), _TintNear.rgb, 0.2 - 0.1 * isWarm);
  shade *= mix(_gToonAmbientColor0.rgb, _gToonAmbientColor1.rgb, isWarm);
  color *= _gToonDirectionalColor0.rgb;
  // Skin turns softly: a chin is made of few triangles.
  float isSkin = isWarm * smoothstep(0.68, 0.76, color.b);
#ifdef HAIR
  float seen = band.x + 0.3 * (dot(color, vec3(0.33)) - 0.4);  // painted strands fray it
  vec3 gloss = texture(_gHairTexture, vec2(seen, 0.5)).r * (1.0 - isSkin) * (0.12 + 0.5 * color) * band.y;
#endif
  color = mix(shade, color, texture(_gToonTexture, vec2(light.x, 0.25 + 0.5 * isSkin)).r);
#ifdef HAIR
  color += gloss * (1.0 - color);
#endif
  color *= most;
#endif
#if QUALITY > 0
#ifdef HAIR
  const vec2 rims = vec2(0.55, 0.75);  // hair that flies shows the edges of many strands
#else
  const vec2 rims = vec2(0.16, 0.24);
#endif
  color += clamp((edge - shine.y) * 42.0, 0.0, 1.0) * _Rim * (most - color);
  float isRim = clamp((edge * edge - rims.x) / (rims.y - rims.x), 0.0, 1.0);
  color += shine.z * _LampColor * (0.35 * color + 1.2 * isRim) * (most - color);
#endif
  _out = vec4(color, 0);
}

// Creates the finished picture from the scene's colour and depth: outlines, glow, blur, vignette and grain. Colours are
// screen colours and aren't converted.
uniform sampler2D tDiffuse;
uniform sampler2D tDepth;
uniform vec2 texelSize;
uniform float cameraNear;
uniform float cameraFar;
uniform mat4 cameraPlace; // from the camera to the world
uniform mat4 fromPicture; // from the picture to the camera
uniform float time;

uniform float intensity;
uniform float edgeStrength;
uniform float pseudoNormalStrength;
uniform int edgeMode; // 1 brightens the outlines, 0 darkens them
uniform int sampleCount;
uniform float fogDensity;

uniform vec2 sunScreenUV;
uniform vec3 raysColorScale;
uniform float comfortVignette;
uniform float filmGrainIntensity;

uniform vec2 shockwaveCenter;
uniform float shockwaveRadius;
uniform float shockwaveStrength;
uniform float shockwaveWidth;
uniform float shockwaveTime;
uniform float shockwaveMaskRadius;

uniform float perchHaze;
uniform float perchNearDist;
uniform float perchNearFade;
uniform float perchBlurScale;

varying vec2 vUv;

#include <city/hash>
#include <city/worldEdge>

// Distance from the camera along its viewing direction, in metres.
float linearizeDepth(float z) {
  return cameraNear * cameraFar / (cameraFar - z * (cameraFar - cameraNear));
}

// How clearly the city is seen through fog and haze, 0 to 1, at a point of the picture and its depth.
float clearnessAt(vec2 p, float depth) {
  vec2 aside = (2.0 * p - 1.0) * vec2(fromPicture[0][0], fromPicture[1][1]);
  vec3 eye = cameraPlace[3].xyz;
  return exp(-fogDensity * depth) * clearnessAtEdge(eye + mat3(cameraPlace) * vec3(aside, -1.0) * depth, eye);
}

// Shifts texture coordinates for the shockwave of a coo, which pushes the picture outwards along an uneven ring.
vec2 shockwaved(vec2 uv) {
  float aspect = texelSize.y / texelSize.x;
  vec2 c = (uv - shockwaveCenter) * vec2(aspect, 1.0);
  float dist = length(c);
  if (dist <= 0.001) return uv;
  float angle = atan(c.y, c.x);
  float s = shockwaveTime;
  float wobble = 0.15 * sin(8.0 * angle + 4.0 * s) + 0.1 * sin(13.0 * angle - 6.0 * s) + 0.08 * sin(21.0 * angle + 2.5 * s);
  float offRing = (dist - shockwaveRadius) / shockwaveWidth;
  float ring = exp(-0.5 * offRing * offRing) * clamp(1.0 + wobble, 0.5, 1.5);
  float aroundCenter = smoothstep(0.5 * shockwaveMaskRadius, shockwaveMaskRadius, dist);
  return uv + c / dist / vec2(aspect, 1.0) * ring * shockwaveStrength * aroundCenter;
}

float vignette() {
  vec2 d = vUv - 0.5;
  float corner = length(d) * 1.41421356;
  return (1.0 - dot(d, d) * 0.3) * (1.0 - smoothstep(0.42, 0.95, corner) * comfortVignette);
}

vec3 sunGlow() {
  return raysColorScale * pow(max(0.0, 1.0 - 0.8 * distance(vUv, sunScreenUV)), 2.5);
}

// Adds the sun's glow. Bright colours get less of it, so that they don't turn white.
vec3 addGlow(vec3 color) {
  return color + sunGlow() * clamp(1.0 - color, 0.0, 1.0);
}

// Strength of an outline: 0 within a surface, 1 where it ends or bends.
float outline(vec2 p, float z, float depth) {
  float fade = 1.0 - smoothstep(0.3 * cameraFar, 0.8 * cameraFar, depth);
  if (fade <= 0.0) return 0.0;

  vec2 dx = vec2(texelSize.x, 0.0);
  vec2 dy = vec2(0.0, texelSize.y);
  vec4 sides = vec4(texture2D(tDepth, p - dx).r, texture2D(tDepth, p + dx).r, texture2D(tDepth, p + dy).r, texture2D(tDepth, p - dy).r);
  vec4 corners = vec4(
    texture2D(tDepth, p - dx + dy).r,
    texture2D(tDepth, p + dx + dy).r,
    texture2D(tDepth, p - dx - dy).r,
    texture2D(tDepth, p + dx - dy).r
  );

  float jump;
  if (sampleCount == 1) jump = abs(z - sides.y);
  else jump = abs(sides.x - sides.y);
  if (sampleCount > 2) jump += abs(sides.z - sides.w);
  if (sampleCount == 8) jump += (abs(corners.x - corners.w) + abs(corners.y - corners.z)) * 0.707;
  float depthEdge = clamp(jump * depth * depth * 0.01 * intensity * (0.5 + vUv.y), 0.0, 1.0);

  sides = cameraNear * cameraFar / (cameraFar - sides * (cameraFar - cameraNear));
  corners = cameraNear * cameraFar / (cameraFar - corners * (cameraFar - cameraNear));
  float slope = length(vec2(sides.y - sides.x, sides.z - sides.w)) / (0.1 * depth + 0.001);
  float bend = abs(dot(sides, vec4(1.0)) - 4.0 * depth) / (0.2 * depth + 0.001);
  float diagonalBend = abs(dot(corners, vec4(1.0)) - 4.0 * depth) / (0.2 * depth + 0.001);
  float normalEdge = clamp((0.25 * slope + 0.8 * bend + 0.4 * diagonalBend) * intensity, 0.0, 1.0);

  return clamp((depthEdge + normalEdge * pseudoNormalStrength) * fade, 0.0, 1.0);
}

// Film grain. Its strength is at least one of the screen's 256 shades, so that wide gradients don't show bands.
float grain(float clearness) {
  return (random(vUv + fract(0.17 * time)) - 0.5) * max(filmGrainIntensity * clearness, 1.0 / 255.0);
}

// 1 near the camera, 0 far from it.
float nearness(float depth) {
  return 1.0 - smoothstep(perchNearDist, perchNearDist + perchNearFade, depth);
}

// Blurs what is near the camera while the bird perches, including the background between nearby pixels. The samples lie
// on a spiral that is rotated differently for each pixel, since a few fixed samples would show as copies of every edge.
vec3 blurNear(vec3 color, vec2 p, float depth) {
  const int LOOKS = 16;
  vec2 reach = 1.41421356 * texelSize * perchBlurScale;
  float turn = 6.2831853 * fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715))));
  vec3 around = vec3(0.0);
  float near = 0.0;
  for (int i = 0; i < LOOKS; i++) {
    float angle = turn + 2.3999632 * float(i);
    vec2 at = p + sqrt((float(i) + 0.5) / float(LOOKS)) * vec2(cos(angle), sin(angle)) * reach;
    around += texture2D(tDiffuse, at).rgb;
    near += nearness(linearizeDepth(texture2D(tDepth, at).r));
  }
  float blur = max(nearness(depth), min(1.0, 4.0 * near / float(LOOKS)));
  return mix(color, around / float(LOOKS), blur * perchHaze);
}

void main() {
  vec2 p = shockwaveStrength > 0.001 ? shockwaved(vUv) : vUv;
  vec4 scene = texture2D(tDiffuse, p);
  float z = texture2D(tDepth, p).r;
  float depth = linearizeDepth(z);
  bool sky = z > 0.9999;
  float clearness = sky ? 0.0 : clearnessAt(p, depth); // outlines and grain fade in the fog

  vec3 color = scene.rgb;
  if (!sky) {
    float edge = outline(p, z, depth) * edgeStrength * clearness;
    color *= edgeMode == 1 ? 1.0 + edge : 1.0 - edge;
    if (windowBloomStrength > 0.0) color += windowGlow(vUv);
  }
  if (perchHaze > 0.001) color = blurNear(color, p, depth);
  color = addGlow(color * vignette());
  gl_FragColor = vec4(color + grain(clearness), scene.a);
  #include <tonemapping_fragment>
}

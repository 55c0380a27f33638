// Walls and windows of a city in the distance. Every fragment shader that draws such a city begins with this file.
#include <city/hash>

uniform vec3 baseColor;
uniform vec3 tipColor;
uniform float heightMin;
uniform float heightMax;
uniform float gradientPower;
uniform float variation;
uniform vec3 skyTop;
uniform vec3 skyMid;
uniform vec3 skyBottom;

uniform bool windowsEnabled;
uniform float windowScale;
uniform float windowSize;
uniform float windowAspect;
uniform float windowOpacity;
uniform float windowShininess;
uniform float windowReflectivity;
uniform float windowCoverage;
uniform float windowWarmth;
uniform vec3 windowWarmColor;
uniform float windowWarmIntensity;

varying vec3 vPlace;
varying vec3 vWorld;
varying vec3 vNormal;
varying vec3 vFront;

const vec3 GLASS = vec3(0.82, 0.9, 1.0);
const float FRAME = 0.03;

struct Window {
  vec2 id;
  vec2 pane; // half of the pane's width and height
  vec2 at; // position of the fragment, from the middle of the pane
  float mask; // 1 on the glass, 0 on the frame
  vec3 dice; // random numbers of the window, 0..1
  bool isLit;
};

// Height of the fragment: 0 at the foot of the city, 1 at the top of its highest tower.
float heightHere() {
  return clamp((vPlace.y - heightMin) / (heightMax - heightMin), 0.0, 1.0);
}

// Colour of a wall. `block`: a random number, 0..1, that neighbouring houses share.
vec3 wallColor(float block, float height) {
  return mix(baseColor, tipColor, pow(height, gradientPower)) * (1.0 - 0.5 * variation + block * variation);
}

float softRect(float distance, float size) {
  return 1.0 - smoothstep(size - 0.012, size + 0.012, distance);
}

float softRect(vec2 distance, vec2 size) {
  return softRect(distance.x, size.x) * softRect(distance.y, size.y);
}

// Finds the window or its frame at the fragment. Returns false if there is none.
bool findWindow(float block, out Window found) {
  if (!windowsEnabled || block > windowCoverage) return false;
  float along = abs(vFront.x) > abs(vFront.z) ? vPlace.z : vPlace.x;
  vec2 grid = vec2(along, vPlace.y) * windowScale;
  float size = 0.25 / windowSize;
  found.pane = vec2(size / max(windowAspect, 0.1), size);
  found.at = fract(grid) - 0.5;
  vec2 distance = abs(found.at);
  if (any(greaterThan(distance, found.pane + FRAME))) return false;
  found.id = floor(grid);
  found.mask = softRect(distance, found.pane);
  found.dice = vec3(cellHash(found.id + 100.0 * block), hash2(found.id + 50.0 * block), hash3(found.id + 73.0 * block));
  found.isLit = found.dice.z < windowWarmth;
  return true;
}

vec3 warmLight(Window window) {
  return windowWarmColor * windowWarmIntensity * (0.7 + 0.3 * window.dice.y);
}

// Light of a window, for the picture of nothing but light. `wall`: 1 on a vertical wall, 0 on a flat roof.
vec3 glowOf(Window window, float wall) {
  return window.isLit ? warmLight(window) * window.mask * windowOpacity * wall : vec3(0.0);
}

vec3 addWindow(vec3 wall, Window window, vec3 view, vec3 sun) {
  float facing = max(dot(vNormal, view), 0.0);
  float reflectivity = mix(windowReflectivity, 1.0, (1.0 - facing) * (1.0 - facing) * (1.0 - facing));
  // Every pane is tilted a little differently and reflects another part of the sky.
  float up = clamp(reflect(-view, vNormal).y + 0.25 * (window.dice.x - 0.5), 0.0, 1.0);
  vec3 sky = up < 0.5 ? mix(skyBottom, skyMid, 2.0 * up) : mix(skyMid, skyTop, 2.0 * up - 1.0);
  sky *= (0.85 + 0.3 * window.dice.y) * (1.0 - 0.08 * length(window.at / window.pane)) * windowShininess;
  float glint = pow(max(dot(view, reflect(-sun, vNormal)), 0.0), 512.0);
  sky += vec3(1.0, 0.98, 0.92) * 3.0 * windowShininess * glint;

  vec3 room = window.isLit ? warmLight(window) : wall * 0.2 * GLASS;
  vec3 pane = mix(room, sky * GLASS, window.isLit ? 0.3 * reflectivity : reflectivity);
  float frame = softRect(abs(window.at), window.pane + 0.02);
  vec3 framed = mix(wall, vec3(0.06, 0.07, 0.08), frame * (1.0 - window.mask));
  return mix(framed, pane, window.mask * windowOpacity);
}

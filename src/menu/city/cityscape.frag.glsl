#include <city/hash>

uniform vec3 baseColor;
uniform vec3 tipColor;
uniform float heightMin;
uniform float heightMax;
uniform float opacity;
uniform float gradientPower;
uniform float variation;
uniform float specularStrength;
uniform float rimStrength;
uniform vec3 sunDir;
uniform vec3 skyTop;
uniform vec3 skyMid;
uniform vec3 skyBottom;
uniform float time;
uniform bool bloomMode;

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
uniform float windowMaxHeight;
uniform float windowTopPadding;
uniform float windowExcludeMinX;
uniform float windowExcludeMaxX;
uniform float windowExcludeMinZ;
uniform float windowExcludeMaxZ;

varying vec3 vPlace;
varying vec3 vWorld;
varying vec3 vNormal;
varying float vBuildingTop;

const vec3 GLASS = vec3(0.82, 0.9, 1.0);
const float FRAME = 0.03;

struct Window {
  vec2 pane; // from its middle to its edge
  vec2 at; // from its middle to here
  float mask; // 1 on the glass
  vec3 dice;
  bool isLit;
};

float softRect(float distance, float size) {
  return 1.0 - smoothstep(size - 0.012, size + 0.012, distance);
}

float softRect(vec2 distance, vec2 size) {
  return softRect(distance.x, size.x) * softRect(distance.y, size.y);
}

// Whether there is a window with its frame here. `block` stands for the building.
bool findWindow(float block, float height, out Window found) {
  if (!windowsEnabled || height > windowMaxHeight || block > windowCoverage) return false;
  bvec4 inside = bvec4(
    vPlace.x >= windowExcludeMinX,
    vPlace.x <= windowExcludeMaxX,
    vPlace.z >= windowExcludeMinZ,
    vPlace.z <= windowExcludeMaxZ
  );
  if (all(inside)) return false;

  float along = abs(vNormal.x) > abs(vNormal.z) ? vPlace.z : vPlace.x;
  vec2 grid = vec2(along, vPlace.y) * windowScale;
  vec2 id = floor(grid);
  if ((id.y + 1.0) / max(windowScale, 0.0001) > vBuildingTop - windowTopPadding) return false;

  float size = 0.25 / windowSize;
  found.pane = vec2(size / max(windowAspect, 0.1), size);
  found.at = fract(grid) - 0.5;
  vec2 distance = abs(found.at);
  if (any(greaterThan(distance, found.pane + FRAME))) return false;
  found.mask = softRect(distance, found.pane);
  found.dice = vec3(cellHash(id + 100.0 * block), hash2(id + 50.0 * block), hash3(id + 73.0 * block));
  // Those near the threshold light up and go dark, over minutes.
  float mood = sin(time * (0.03 + 0.07 * found.dice.z) + 6.2832 * cellHash(7.0 * id + 31.0 * block));
  found.isLit = found.dice.z < windowWarmth + 0.12 * mood;
  return true;
}

vec3 warmLight(Window window) {
  return windowWarmColor * windowWarmIntensity * (0.7 + 0.3 * window.dice.y);
}

vec3 addWindow(vec3 wall, Window window, vec3 view, vec3 sun) {
  float facing = max(dot(vNormal, view), 0.0);
  float reflectivity = mix(windowReflectivity, 1.0, (1.0 - facing) * (1.0 - facing) * (1.0 - facing));
  // No two panes hang quite alike.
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

void main() {
  float block = cellHash(floor(0.01 * vPlace.xz));
  float height = clamp((vPlace.y - heightMin) / (heightMax - heightMin), 0.0, 1.0);
  float wall = 1.0 - abs(vNormal.y);
  Window window;
  bool hasWindow = wall > 0.5 && findWindow(block, height, window);
  if (bloomMode) {
    vec3 light = hasWindow && window.isLit ? warmLight(window) * window.mask * windowOpacity * wall : vec3(0.0);
    gl_FragColor = vec4(light, 1.0);
    return;
  }

  vec3 view = normalize(cameraPosition - vWorld);
  vec3 sun = normalize(sunDir);
  vec3 color = mix(baseColor, tipColor, pow(height, gradientPower));
  color *= 1.0 - 0.5 * variation + block * variation;
  color *= 0.5 + 0.5 * max(dot(vNormal, sun), 0.0);
  if (hasWindow) color = mix(color, addWindow(color, window, view, sun), wall);
  float shine = pow(max(dot(view, reflect(-sun, vNormal)), 0.0), 32.0);
  float rim = 1.0 - max(dot(view, vNormal), 0.0);
  color += vec3(1.0, 0.95, 0.9) * specularStrength * shine;
  color += vec3(0.4, 0.5, 0.6) * rimStrength * rim * rim * rim;
  gl_FragColor = vec4(color, opacity);
}

uniform float opacity;
uniform float specularStrength;
uniform float rimStrength;
uniform vec3 sunDir;
uniform float time;
uniform bool bloomMode;

uniform float windowMaxHeight;
uniform float windowTopPadding;
uniform float windowExcludeMinX;
uniform float windowExcludeMaxX;
uniform float windowExcludeMinZ;
uniform float windowExcludeMaxZ;

varying float vBuildingTop;

// Whether a window is allowed here. There are none at the very top of a building, nor in the excluded part of the tile.
bool mayHaveWindow(float height) {
  if (height > windowMaxHeight) return false;
  bvec4 inside = bvec4(
    vPlace.x >= windowExcludeMinX,
    vPlace.x <= windowExcludeMaxX,
    vPlace.z >= windowExcludeMinZ,
    vPlace.z <= windowExcludeMaxZ
  );
  float storey = floor(vPlace.y * windowScale);
  return !all(inside) && (storey + 1.0) / max(windowScale, 0.0001) <= vBuildingTop - windowTopPadding;
}

// Whether a window is lit at present. Some windows light up and go dark over minutes.
bool isLitNow(Window window, float block) {
  float mood = sin(time * (0.03 + 0.07 * window.dice.z) + 6.2832 * cellHash(7.0 * window.id + 31.0 * block));
  return window.dice.z < windowWarmth + 0.12 * mood;
}

void main() {
  float block = cellHash(floor(0.01 * vPlace.xz));
  float height = heightHere();
  float wall = 1.0 - abs(vNormal.y);
  Window window;
  bool hasWindow = wall > 0.5 && mayHaveWindow(height) && findWindow(block, window);
  if (hasWindow) window.isLit = isLitNow(window, block);
  if (bloomMode) {
    gl_FragColor = vec4(hasWindow ? glowOf(window, wall) : vec3(0.0), 1.0);
    return;
  }

  vec3 view = normalize(cameraPosition - vWorld);
  vec3 sun = normalize(sunDir);
  vec3 color = wallColor(block, height);
  color *= 0.5 + 0.5 * max(dot(vNormal, sun), 0.0);
  if (hasWindow) color = mix(color, addWindow(color, window, view, sun), wall);
  float shine = pow(max(dot(view, reflect(-sun, vNormal)), 0.0), 32.0);
  float rim = 1.0 - max(dot(view, vNormal), 0.0);
  color += vec3(1.0, 0.95, 0.9) * specularStrength * shine;
  color += vec3(0.4, 0.5, 0.6) * rimStrength * rim * rim * rim;
  gl_FragColor = vec4(color, opacity);
}

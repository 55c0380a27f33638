// A piece of a wall or a roof, from the bare colour to what the eye sees through the air.
uniform vec3 baseColor;
uniform vec3 tipColor;
uniform float warmth;
uniform float buildingVariation;
uniform float time;
uniform float perchFadeActive;
uniform float perchFadeNear;
uniform float perchFadeFar;
uniform float perchFadeMin;

float bayer2(vec2 pixel) {
  pixel = floor(pixel);
  return fract(0.5 * pixel.x + 0.75 * pixel.y * pixel.y);
}

// Each of 64 thresholds once in every block of 8 by 8 pixels.
float bayer8(vec2 pixel) {
  return bayer2(0.25 * pixel) * 0.0625 + bayer2(0.5 * pixel) * 0.25 + bayer2(pixel);
}

// The bird perches: buildings that stand in its way thin out.
void thinOut() {
  float far = smoothstep(perchFadeNear, perchFadeFar, distance(vWorldPosition, cameraPosition));
  if (mix(mix(1.0, perchFadeMin, perchFadeActive), 1.0, far) <= bayer8(gl_FragCoord.xy)) discard;
}

// Every building has a tone of its own, lighter towards its top.
vec3 bareColor(vec2 place, float gradient) {
  float seed = vBuildingSeed;
  vec3 color = baseColor * mix(1.0 - buildingVariation, 1.0 + buildingVariation, seed);
  float warm = hash2(vec2(7.13, 3.91) * seed) * 2.0 - 1.0;
  color *= vec3(1.0 + 0.05 * warm, 1.0, 1.0 - 0.05 * warm);
  color = mix(color, mix(baseColor, tipColor, pow(gradient, gradientPower)), heightColorMix);
  color *= mix(heightGradientBrightMin, heightGradientBrightMax, gradient);
  color *= mix(noiseMixMin, noiseMixMax, texture2D(noiseTexture, place * noiseUvScale + seed).r);
  color *= mix(aoMixMin, aoMixMax, texture2D(aoTexture, place * aoUvScale).r);
  return color * mix(heightBrightnessMin, heightBrightnessMax, smoothstep(heightFadeMin, heightFadeMax, vHeight));
}

vec3 wallLight(vec3 color, vec3 normal, vec3 sun) {
  float lit = smoothstep(0.0, 0.6, max(dot(normal, sun), 0.0));
  color *= 1.0 - wallShadeStrength + 2.0 * wallShadeStrength * lit;
  return color * mix(0.58, 0.87, smoothstep(0.0, 40.0, vHeight)); // darker towards the street
}

// The pale stone of landmarks stays below white, so that their reliefs show.
vec3 keepShades(vec3 color) {
  const float SOFT = 0.6;
  float peak = max(max(color.r, color.g), color.b);
  if (peak <= SOFT) return color;
  float rest = 0.96 - SOFT;
  return color * (SOFT + rest * (1.0 - exp((SOFT - peak) / rest))) / peak;
}

vec3 applyLight(vec3 color, float gradient, vec3 sun, bool wall) {
  vec3 toEye = normalize(vViewPosition);
  float grazing = clamp(1.0 - dot(vNormal, toEye), 0.0, 1.0);
  float lit = max(dot(vNormal, sun), 0.0);
  if (!wall) {
    color *= 0.85 + 0.15 * lit;
    color *= 1.0 + 0.28 * smoothstep(0.16, 0.41, pow(grazing, 2.8));
  }
  color += mix(rimColorDark, rimColorLight, gradient) * pow(grazing, rimPower) * lit * rimStrength;
  if (specularStrength > 0.0) {
    color += pow(max(dot(toEye, reflect(-sun, vNormal)), 0.0), specularPower) * specularStrength;
  }
  float warm = wall ? warmth : mix(1.0, warmth, 0.35); // roofs lie in the light of the sky: zinc stays grey
  return color * vec3(warm, warm, mix(1.02, 0.98, gradient));
}

// Bands of golden light that climb a landmark.
vec3 applyLandmarkMaterial(vec3 color, float gradient) {
  const vec3 GOLD = vec3(1.0, 0.8, 0.4);
  float t = 0.5 * time + 6.28318 * vBuildingSeed;
  float shimmer = smoothstep(0.92, 1.0, sin(35.0 * gradient - 1.2 * t))
    + 0.6 * smoothstep(0.94, 1.0, sin(25.0 * gradient - 0.9 * t + 1.5))
    + 0.4 * smoothstep(0.96, 1.0, sin(45.0 * gradient - 1.5 * t + 3.0));
  float away = dot(vNormal, -normalize(vViewPosition)); // negative on all that faces the eye
  shimmer *= 0.6 + 0.3 * pow(1.0 - min(abs(away), 1.0), 1.5);
  // Pale stone takes up less of it, or the bands would burn out to white.
  color += mix(GOLD, vec3(1.0, 0.95, 0.85), shimmer) * shimmer * 0.75 * clamp(1.3 - color, 0.0, 1.0);
  return color + GOLD * pow(1.0 - max(away, 0.0), 3.0) * 0.1;
}

vec3 grade(vec3 color) {
  if (colorHueShift == 0.0 && colorSaturation == 0.0 && colorBrightness == 0.0 && colorContrast == 0.0) return color;
  color = (color + colorBrightness - 0.5) * (1.0 + colorContrast) + 0.5;
  const vec3 LUMA = vec3(0.299, 0.587, 0.114);
  color = mix(vec3(dot(color, LUMA)), color, 1.0 + colorSaturation);
  float angle = 6.28318 * colorHueShift;
  // Columns: what red, green and blue give to the turned colour. A grey stays as it is.
  mat3 grey = mat3(vec3(LUMA.r), vec3(LUMA.g), vec3(LUMA.b));
  mat3 along = mat3(0.701, -0.299, -0.299, -0.587, 0.413, -0.587, -0.114, -0.114, 0.886);
  mat3 across = mat3(0.168, -0.328, 1.250, 0.330, 0.035, -1.050, -0.497, 0.292, -0.203);
  return max((grey + cos(angle) * along + sin(angle) * across) * color, 0.0);
}

// How many storeys the wall has for the length of one bay. Derivatives of its place would tell it too, but they tremble:
// far from the world's corner a float has steps of a millimetre, and windows would be torn at every move.
float storeysToBays(float height) {
  const float BAY = 3.0; // m
  return clamp(BAY * vUv.y / max(height, 0.01), 0.1, 10.0);
}

void main() {
  if (perchFadeActive > 0.0) thinOut();

  vec3 normal = normalize(vWorldNormal);
  vec3 sun = sunDirection();
  float height = vHeight - vTerrainHeight;
  bool sculpture = landmarkBoost >= 1.5;
  // Narrow houses have steep roofs; the steep faces of a landmark are spires and domes, built like its walls. Light runs
  // over a sculpture without a break.
  bool wall = vSurfaceUpness < (landmarkBoost >= 0.5 ? 0.7 : 0.3) || sculpture;
  // Metres along the wall and up it, or across the roof, in the scale of the textures.
  vec2 world = vWorldPosition.xz;
  vec2 place = baseUvScale * (wall ? vec2(dot(world, vec2(normal.z, -normal.x)), height) : world);
  float gradient = texture2D(gradientTexture, vec2(0.5, clamp(vRelativeHeight, 0.0, 1.0))).r;

  float windowFade = 1.0 - smoothstep(windowFadeStart, windowFadeEnd, viewDepth());
  vec2 cell = vUv * max(windowScale, 0.001);
  vec2 cellsPerPixel = fwidth(cell);
  float cellAspect = storeysToBays(height);
  bool windows = windowsEnabled && windowFade >= 0.01 && vBuildingSeed <= windowCoverage && wall && !sculpture
    && vUv.y > 0.0;
  Pane pane;
  if (windows) pane = paneAt(cell, cellsPerPixel, cellAspect, vBuildingSeed);
  vec3 glow = windows ? calculateCapsuleWindowEmissive(pane, vBuildingSeed, windowFade) : vec3(0.0);
  if (bloomMode) {
    // How bright a lamp is shows in its window; its glow goes under in the fog. Half of it is kept: that is never over 1.
    glow *= 0.5 * exp(-fogDensity * viewDepth()) / max(windowWarmIntensity, 0.01);
    gl_FragColor = vec4(glow * (1.0 - smoothstep(0.3, 0.7, vSurfaceUpness)), 1.0);
    return;
  }

  vec3 color = bareColor(place, gradient);
  if (wall) {
    if (!sculpture) color = applyFacadeMaterial(color, place, height, gradient);
    color = wallLight(color, normal, sun);
    if (windows && vSurfaceUpness < 0.5) {
      vec3 view = -normalize(vViewPosition);
      vec3 glazed = calculateCapsuleStyleWindows(color, pane, vBuildingSeed, view);
      color = mix(color, glazed, windowFade);
    }
  } else color = roofing(color, sun);

  color = applyLight(color, gradient, sun, wall);
  if (landmarkBoost >= 0.5) color = applyLandmarkMaterial(keepShades(color), gradient);
  color = throughFog(color, vWorldPosition, vTerrainHeight);
  // Lit windows shine through fog.
  if (landmarkBoost < 0.5 && vSurfaceUpness < 0.5) color += 0.35 * glow;
  color = worldEdgeFade(farFade(grade(color)), world);
  gl_FragColor = vec4(color, buildingOpacity);
}

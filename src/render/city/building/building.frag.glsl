// Colours walls and roofs: base colour, facade or roof pattern, windows, light and fog.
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

// Ordered dithering: each of 64 thresholds occurs once in every block of 8 by 8 pixels.
float bayer8(vec2 pixel) {
  return bayer2(0.25 * pixel) * 0.0625 + bayer2(0.5 * pixel) * 0.25 + bayer2(pixel);
}

// While the bird perches, drops a part of the pixels of buildings near the camera, so that they don't hide the view.
void thinOut() {
  float far = smoothstep(perchFadeNear, perchFadeFar, distance(vWorldPosition, cameraPosition));
  if (mix(mix(1.0, perchFadeMin, perchFadeActive), 1.0, far) <= bayer8(gl_FragCoord.xy)) discard;
}

// The colour of a building before light and details. Its tone depends on the building's seed, and it gets lighter
// towards the top.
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

// Compresses bright colours to less than white, so that reliefs in the pale stone of landmarks stay visible.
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
  float warm = wall ? warmth : mix(1.0, warmth, 0.35); // roofs get less of it, so that zinc stays grey
  return color * vec3(warm, warm, mix(1.02, 0.98, gradient));
}

// Marks a landmark with bands of golden light that move up along it.
vec3 applyLandmarkMaterial(vec3 color, float gradient) {
  const vec3 GOLD = vec3(1.0, 0.8, 0.4);
  float t = 0.5 * time + 6.28318 * vBuildingSeed;
  float shimmer = smoothstep(0.92, 1.0, sin(35.0 * gradient - 1.2 * t))
    + 0.6 * smoothstep(0.94, 1.0, sin(25.0 * gradient - 0.9 * t + 1.5))
    + 0.4 * smoothstep(0.96, 1.0, sin(45.0 * gradient - 1.5 * t + 3.0));
  float away = dot(vNormal, -normalize(vViewPosition)); // negative on faces that look at the camera
  shimmer *= 0.6 + 0.3 * pow(1.0 - min(abs(away), 1.0), 1.5);
  // Bright colours get less of the gold, otherwise the bands would turn white.
  color += mix(GOLD, vec3(1.0, 0.95, 0.85), shimmer) * shimmer * 0.75 * clamp(1.3 - color, 0.0, 1.0);
  return color + GOLD * pow(1.0 - max(away, 0.0), 3.0) * 0.1;
}

vec3 grade(vec3 color) {
  if (colorHueShift == 0.0 && colorSaturation == 0.0 && colorBrightness == 0.0 && colorContrast == 0.0) return color;
  color = (color + colorBrightness - 0.5) * (1.0 + colorContrast) + 0.5;
  const vec3 LUMA = vec3(0.299, 0.587, 0.114);
  color = mix(vec3(dot(color, LUMA)), color, 1.0 + colorSaturation);
  float angle = 6.28318 * colorHueShift;
  // Each column says how much red, green or blue adds to the colour with the shifted hue. Greys stay unchanged.
  mat3 grey = mat3(vec3(LUMA.r), vec3(LUMA.g), vec3(LUMA.b));
  mat3 along = mat3(0.701, -0.299, -0.299, -0.587, 0.413, -0.587, -0.114, -0.114, 0.886);
  mat3 across = mat3(0.168, -0.328, 1.250, 0.330, 0.035, -1.050, -0.497, 0.292, -0.203);
  return max((grey + cos(angle) * along + sin(angle) * across) * color, 0.0);
}

// Number of storeys in a height of 3 m, the length of one bay. It is computed from `vUv`, not from derivatives of the
// position: far from the world's origin floats have steps of a millimetre, and windows would flicker when the camera
// moves.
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
  // Steep faces of a landmark count as walls, since they are spires and domes; those of other houses may be roofs. A
  // sculpture is one single wall, so that its light has no breaks.
  bool wall = vSurfaceUpness < (landmarkBoost >= 0.5 ? 0.7 : 0.3) || sculpture;
  // Position in the scale of the textures: along the wall and up, or across the roof.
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
    // The bloom doesn't depend on the lamp's intensity and fades in the fog. It is halved, so that it never exceeds 1.
    glow *= 0.5 * exp(-fogDensity * viewDepth()) / max(windowWarmIntensity, 0.01);
    glow *= clearnessAtEdge(vWorldPosition, cameraPosition);
    gl_FragColor = vec4(glow * (1.0 - smoothstep(0.3, 0.7, vSurfaceUpness)), 1.0);
    return;
  }

  vec3 color = bareColor(place, gradient);
  if (wall) {
    if (!sculpture) color = applyFacadeMaterial(color, place, height, gradient);
    else if (codeOf(vBuildingMaterial) == METAL) color *= 0.5; // recesses behind figures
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
  // Lit windows stay visible through fog.
  if (landmarkBoost < 0.5 && vSurfaceUpness < 0.5) color += 0.35 * glow;
  color = worldEdgeFade(farFade(grade(color)), vWorldPosition);
  gl_FragColor = vec4(color, buildingOpacity);
}

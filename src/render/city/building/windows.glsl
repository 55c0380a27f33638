// One window in every bay of every storey. Nothing changes with time: a window keeps its size, its blind and its light.
uniform bool bloomMode;
uniform float landmarkBoost; // 1 on landmarks, 2 on sculptures

struct Pane {
  vec2 at; // from the pane's centre
  vec2 halfSize;
  vec2 id;
  float soft; // width of an edge
  float mask; // 1 on the glass
  float office; // 1: wide, with mullions; 0: a home's, with glazing bars
  float lit;
};

float softRect(float distance, float size, float soft) {
  return 1.0 - smoothstep(size - soft, size + soft, distance);
}

float softRect(vec2 at, vec2 halfSize, float soft) {
  return softRect(abs(at.x), halfSize.x, soft) * softRect(abs(at.y), halfSize.y, soft);
}

float windowStyleOffice(int facade, float seed) {
  bool office = facade == GLASS || facade == METAL || (facade == CONCRETE && fract(11.3 * seed) >= 0.5);
  return office ? 1.0 : 0.0;
}

Pane paneAt(vec2 cell, vec2 cellsPerPixel, float cellAspect, float seed) {
  Pane pane;
  pane.office = windowStyleOffice(facadeCode(), seed);
  pane.id = floor(cell);
  pane.at = fract(cell) - 0.5;
  pane.at.y /= cellAspect;
  pane.soft = max(0.012, 2.0 * max(cellsPerPixel.x, cellsPerPixel.y));
  float size = 0.25 / max(windowSize, 0.001);
  pane.halfSize = size * vec2(
    mix((0.88 + 0.24 * fract(5.7 * seed)) * 0.78, 1.40, pane.office) / max(windowAspect, 0.1),
    mix(0.92, 1.12, fract(9.3 * seed)) * mix(1.0, 0.84, pane.office) * 0.95
  );
  pane.mask = softRect(pane.at, pane.halfSize, pane.soft);
  pane.lit = hash3(pane.id + 73.0 * seed) < windowWarmth ? 1.0 : 0.0;
  return pane;
}

vec3 lampLight(Pane pane, float seed) {
  return windowWarmColor * windowWarmIntensity * (0.7 + 0.3 * hash2(pane.id + 50.0 * seed)) * windowBrightness;
}

// What the glass mirrors: ground below, sky above, and the sun.
vec3 reflection(Pane pane, float seed, vec3 view) {
  vec3 mirrored = reflect(view, vNormal);
  float tilt = (random(pane.id + 100.0 * seed) - 0.5) * 0.25;
  float height = clamp(mirrored.y + tilt, 0.0, 1.0);
  vec3 horizon = mix(groundColor, skyColor, 0.75);
  vec3 seen = height < 0.5
    ? mix(0.9 * groundColor, horizon, 2.0 * height)
    : mix(horizon, 1.05 * skyColor, 2.0 * height - 1.0);
  seen *= 0.85 + 0.3 * hash2(pane.id + 50.0 * seed);
  seen *= (1.0 - 0.08 * length(pane.at / pane.halfSize)) * windowShininess;
  float glint = pow(max(dot(view, reflect(-sunDirection(), vNormal)), 0.0), 256.0);
  return seen + vec3(1.0, 0.98, 0.92) * glint * 3.0 * windowShininess;
}

vec3 frameColor(float seed, float office) {
  float pick = fract(17.9 * seed);
  if (office > 0.5) return vec3(0.05, 0.06, 0.07);
  if (pick < 0.55) return vec3(0.82, 0.81, 0.77);
  if (pick < 0.75) return vec3(0.38, 0.39, 0.40);
  return pick < 0.87 ? vec3(0.10, 0.17, 0.13) : vec3(0.07, 0.08, 0.09);
}

vec3 glazing(Pane pane, float seed, vec3 wall, vec3 view, vec3 frame) {
  vec2 at = pane.at;
  vec2 size = pane.halfSize;
  float office = pane.office;
  vec3 tint = vec3(0.82, 0.90, 1.0);

  float facing = max(dot(vNormal, -view), 0.0);
  float swing = windowReflectivity * (0.5 + 1.3 * fract(3.9 * seed)) * (1.0 + 0.45 * office);
  float reflectivity = min(swing + 0.15 * pow(1.0 - facing, 3.0), 0.78);
  vec3 interior = mix(vec3(0.09, 0.11, 0.14), 0.22 * wall, 0.3) * tint;
  if (pane.lit > 0.5) {
    interior = lampLight(pane, seed);
    reflectivity = 0.3;
  }
  vec3 color = mix(interior, reflection(pane, seed, view) * tint, reflectivity);
  if (pane.lit < 0.5) color *= 0.75;
  color *= 1.0 + 0.10 * clamp(at.y / max(size.y, 0.001), -1.0, 1.0);
  color *= 1.0 - 0.28 * smoothstep(0.5 * size.y, 0.95 * size.y, at.y); // under the lintel

  float habit = hash3(1.7 * pane.id + 31.0 * seed);
  if (pane.lit < 0.5 && habit >= 0.62) {
    float hem = size.y * (1.0 - mix(0.5, 1.3, fract(7.3 * habit)));
    vec3 blind = mix(vec3(0.84, 0.81, 0.74), vec3(0.60, 0.64, 0.68), office);
    blind *= 0.88 + 0.18 * hash2(pane.id + 50.0 * seed);
    color = mix(color, blind, 0.92 * smoothstep(hem - pane.soft, hem + pane.soft, at.y));
    color = shade(color, 0.78, lineAt(abs(at.y - hem), 0.0, 2.0 * pane.soft + 0.008));
  }

  if (office > 0.5) {
    float mullion = lineAt(abs(abs(at.x) - 0.5 * size.x), 0.012, 0.02 + pane.soft);
    return mix(color, frame, 0.85 * mullion);
  }
  float bars = max(
    lineAt(abs(at.x), 0.006, 0.014 + pane.soft),
    lineAt(abs(at.y - 0.12 * size.y), 0.006, 0.014 + pane.soft)
  );
  return mix(color, vec3(0.80, 0.80, 0.78), 0.75 * bars * (1.0 - smoothstep(0.012, 0.03, pane.soft)));
}

// `view`: from the eye to here, in view space.
vec3 calculateCapsuleStyleWindows(vec3 wall, Pane pane, float seed, vec3 view) {
  vec2 at = pane.at;
  vec2 size = pane.halfSize;
  if (abs(at.x) > size.x + 0.03 || at.y > size.y + 0.03 || at.y < -size.y - 0.12) return wall;

  vec3 frame = frameColor(seed, pane.office);
  float ring = softRect(at, size + 0.02, pane.soft) * (1.0 - pane.mask);
  vec3 color = mix(wall, frame, ring);
  color = mix(color, 1.6 * frame + 0.10, 0.55 * ring * smoothstep(0.4 * size.y, size.y + 0.02, at.y));
  color = mix(color, glazing(pane, seed, wall, view, frame), pane.mask * windowOpacity);

  float below = -at.y - size.y - 0.02;
  float sill = smoothstep(0.0, 0.012, below) * (1.0 - smoothstep(0.03, 0.10, below));
  return shade(color, 0.80, sill * softRect(abs(at.x), size.x + 0.03, pane.soft));
}

vec3 calculateCapsuleWindowEmissive(Pane pane, float seed, float fade) {
  float upright = 1.0 - abs(vNormal.y);
  if (upright <= 0.5 || pane.lit < 0.5) return vec3(0.0);
  if (any(greaterThan(abs(pane.at), pane.halfSize + 0.03))) return vec3(0.0);
  float strength = fade * fade * smoothstep(0.15, 0.45, fade) * upright * windowGlowStrength;
  return lampLight(pane, seed) * pane.mask * windowOpacity * strength;
}

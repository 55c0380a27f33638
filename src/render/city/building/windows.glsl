// Draws one window in every bay of every storey. Windows don't change with time: each keeps its size, its blind and its
// light.
uniform bool bloomMode;
uniform float landmarkBoost; // 1 on landmarks, 2 on sculptures

struct Pane {
  vec2 at; // position relative to the pane's centre
  vec2 halfSize;
  vec2 id;
  vec2 soft; // half the width of a pixel, at least a small blur
  float single; // 1: single windows are visible; 0: too far away, the wall shows their mean
  float mask; // share of the pixel that is glass
  float office; // 1: office window, wide with mullions; 0: home window with glazing bars
  float lit;
};

// Share of a pixel that lies within a pane. `soft` is half the pixel's size, so a tiny window keeps its mean
// brightness.
float softRect(vec2 at, vec2 halfSize, vec2 soft) {
  vec2 covered = (min(at + soft, halfSize) - max(at - soft, -halfSize)) / (2.0 * soft);
  covered = clamp(covered, 0.0, 1.0);
  return covered.x * covered.y;
}

float windowStyleOffice(int facade, float seed) {
  bool office = facade == GLASS || facade == METAL || (facade == CONCRETE && fract(11.3 * seed) >= 0.5);
  return office ? 1.0 : 0.0;
}

// The window at a position on the wall. `cell`: bays and storeys; `cellAspect`: number of storeys in a height of one
// bay length.
Pane paneAt(vec2 cell, vec2 cellsPerPixel, float cellAspect, float seed) {
  Pane pane;
  pane.single = 1.0 - smoothstep(0.3, 0.7, max(cellsPerPixel.x, cellsPerPixel.y));
  pane.soft = max(vec2(0.012), 0.5 * cellsPerPixel / vec2(1.0, cellAspect));
  pane.office = windowStyleOffice(facadeCode(), seed);
  float size = 0.25 / max(windowSize, 0.001);
  pane.halfSize = size * vec2(
    mix((0.88 + 0.24 * fract(5.7 * seed)) * 0.78, 1.40, pane.office) / max(windowAspect, 0.1),
    mix(0.92, 1.12, fract(9.3 * seed)) * mix(1.0, 0.84, pane.office) * 0.95
  );
  pane.id = floor(cell);
  pane.at = fract(cell) - 0.5;
  pane.at.y /= cellAspect;
  float glass = min(4.0 * pane.halfSize.x * pane.halfSize.y * cellAspect, 1.0);
  pane.mask = mix(glass, softRect(pane.at, pane.halfSize, pane.soft), pane.single);
  pane.lit = mix(windowWarmth, step(hash3(pane.id + 73.0 * seed), windowWarmth), pane.single);
  pane.at *= pane.single;
  return pane;
}

// Whether a window, its frame or the shadow of its sill may cover this point. `below`: height of that shadow.
bool inReach(Pane pane, float below) {
  vec2 reach = pane.halfSize + max(vec2(0.03), pane.soft);
  bool beside = abs(pane.at.x) > reach.x || pane.at.y > reach.y || pane.at.y < -reach.y - below;
  return pane.single < 1.0 || !beside;
}

float brightness(Pane pane, float seed) {
  return 0.3 * mix(0.5, hash2(pane.id + 50.0 * seed), pane.single);
}

vec3 lampLight(Pane pane, float seed) {
  vec3 lamp = fract(21.7 * seed) < windowNeonShare ? windowNeonColor : windowWarmColor;
  return lamp * windowWarmIntensity * (0.7 + brightness(pane, seed)) * windowBrightness;
}

// What the glass reflects: the ground, the sky and the sun.
vec3 reflection(Pane pane, float seed, vec3 view) {
  float tilt = (random(pane.id + 100.0 * seed) - 0.5) * 0.25 * pane.single;
  float height = clamp(reflect(-view, vNormal).y + tilt, 0.0, 1.0);
  vec3 horizon = mix(groundColor, skyColor, 0.75);
  vec3 seen = height < 0.5
    ? mix(0.9 * groundColor, horizon, 2.0 * height)
    : mix(horizon, 1.05 * skyColor, 2.0 * height - 1.0);
  seen *= 0.85 + brightness(pane, seed);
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
  vec3 mirrored = reflection(pane, seed, view) * tint;
  vec3 dark = mix(vec3(0.09, 0.11, 0.14), 0.22 * wall, 0.3) * tint;
  vec3 color = mix(0.75 * mix(dark, mirrored, reflectivity), mix(lampLight(pane, seed), mirrored, 0.3), pane.lit);
  color *= 1.0 + 0.10 * clamp(at.y / max(size.y, 0.001), -1.0, 1.0);
  color *= 1.0 - 0.28 * smoothstep(0.5 * size.y, 0.95 * size.y, at.y); // shadow of the lintel
  if (pane.single <= 0.001) return color;

  float habit = hash3(1.7 * pane.id + 31.0 * seed);
  if (habit >= 0.62) {
    float drawn = pane.single * (1.0 - pane.lit);
    float hem = size.y * (1.0 - mix(0.5, 1.3, fract(7.3 * habit)));
    vec3 blind = mix(vec3(0.84, 0.81, 0.74), vec3(0.60, 0.64, 0.68), office) * (0.88 + 0.6 * brightness(pane, seed));
    color = mix(color, blind, 0.92 * drawn * smoothstep(hem - pane.soft.y, hem + pane.soft.y, at.y));
    color = shade(color, 0.78, drawn * lineAt(abs(at.y - hem), 0.0, 2.0 * pane.soft.y + 0.008));
  }

  if (office > 0.5) {
    float mullion = lineAt(abs(abs(at.x) - 0.5 * size.x), 0.012, 0.02 + pane.soft.x);
    return mix(color, frame, 0.85 * mullion * pane.single);
  }
  float bars = max(
    lineAt(abs(at.x), 0.006, 0.014 + pane.soft.x),
    lineAt(abs(at.y - 0.12 * size.y), 0.006, 0.014 + pane.soft.y)
  );
  return mix(color, vec3(0.80, 0.80, 0.78), 0.75 * bars * (1.0 - smoothstep(0.012, 0.03, max(pane.soft.x, pane.soft.y))));
}

// The wall's colour with windows drawn on it. `view`: direction from the camera to this point, in view space.
vec3 calculateCapsuleStyleWindows(vec3 wall, Pane pane, float seed, vec3 view) {
  if (!inReach(pane, 0.12)) return wall;
  vec2 at = pane.at;
  vec2 size = pane.halfSize;
  vec3 frame = frameColor(seed, pane.office);
  float ring = softRect(at, size + 0.02, pane.soft) * (1.0 - pane.mask) * pane.single;
  vec3 color = mix(wall, frame, ring);
  color = mix(color, 1.6 * frame + 0.10, 0.55 * ring * smoothstep(0.4 * size.y, size.y + 0.02, at.y));
  color = mix(color, glazing(pane, seed, wall, view, frame), pane.mask * windowOpacity);

  float below = -at.y - size.y - 0.02;
  float sill = smoothstep(0.0, 0.012, below) * (1.0 - smoothstep(0.03, 0.10, below));
  return shade(color, 0.80, sill * softRect(vec2(at.x, 0.0), size + 0.03, pane.soft) * pane.single);
}

vec3 calculateCapsuleWindowEmissive(Pane pane, float seed, float fade) {
  float upright = 1.0 - abs(vNormal.y);
  if (upright <= 0.5 || pane.lit <= 0.0 || !inReach(pane, 0.0)) return vec3(0.0);
  float strength = fade * fade * smoothstep(0.15, 0.45, fade) * upright * windowGlowStrength;
  return lampLight(pane, seed) * pane.lit * pane.mask * windowOpacity * strength;
}

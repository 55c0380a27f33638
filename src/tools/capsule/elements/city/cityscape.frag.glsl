uniform float opacity;
uniform float specularStrength;
uniform float rimStrength;
uniform vec3 sunDir;
uniform bool bloomMode;

uniform bool celShadingEnabled;
uniform float celShadingLevels;
uniform float celShadingSmooth;
uniform float celShadingSpecularCut;

uniform float cityscapeHue;
uniform float cityscapeSaturation;
uniform float cityscapeBrightness;
uniform float cityscapeContrast;

uniform float groundFogStrength;
uniform float groundFogHeight;
uniform float groundFogLevel;

// Mixes spaces on purpose: the normal is in view space, light and eye are in world space. The looks are tuned that way.
vec3 lightUp(vec3 color, Window window, bool hasWindow, float wall) {
  vec3 view = normalize(cameraPosition - vWorld);
  vec3 sun = normalize(sunDir);
  float light = max(dot(vNormal, sun), 0.0);
  float shine = pow(max(dot(view, reflect(-sun, vNormal)), 0.0), 32.0);
  float rim = 1.0 - max(dot(view, vNormal), 0.0);
  rim *= rim * rim;
  if (celShadingEnabled) {
    float levels = max(celShadingLevels, 1.0);
    light = mix(floor(light * levels + 0.5) / levels, light, celShadingSmooth);
    shine = smoothstep(celShadingSpecularCut - 0.02, celShadingSpecularCut + 0.02, shine);
    rim = smoothstep(0.4, 0.6, rim);
  }
  color *= 0.5 + 0.5 * light;
  if (hasWindow) color = mix(color, addWindow(color, window, view, sun), wall);
  return color + vec3(1.0, 0.95, 0.9) * specularStrength * shine + vec3(0.4, 0.5, 0.6) * rimStrength * rim;
}

// Converts a colour to hue, saturation and lightness, each from 0 to 1.
vec3 toHsl(vec3 color) {
  float most = max(max(color.r, color.g), color.b);
  float least = min(min(color.r, color.g), color.b);
  float range = most - least;
  float lightness = 0.5 * (most + least);
  if (range == 0.0) return vec3(0.0, 0.0, lightness);
  float hue = most == color.r
    ? (color.g - color.b) / range
    : most == color.g ? 2.0 + (color.b - color.r) / range : 4.0 + (color.r - color.g) / range;
  return vec3(fract(hue / 6.0), range / (1.0 - abs(2.0 * lightness - 1.0)), lightness);
}

vec3 fromHsl(vec3 hsl) {
  vec3 pure = clamp(abs(mod(6.0 * hsl.x + vec3(0.0, 4.0, 2.0), 6.0) - 3.0) - 1.0, 0.0, 1.0);
  return hsl.z + hsl.y * (pure - 0.5) * (1.0 - abs(2.0 * hsl.z - 1.0));
}

vec3 grade(vec3 color) {
  if (vec4(cityscapeHue, cityscapeSaturation, cityscapeBrightness, cityscapeContrast) == vec4(0.0)) return color;
  vec3 hsl = toHsl(clamp(color, 0.0, 1.0));
  color = fromHsl(vec3(fract(hsl.x + cityscapeHue), clamp(hsl.y * (1.0 + cityscapeSaturation), 0.0, 1.0), hsl.z));
  return max((color + cityscapeBrightness - 0.5) * (1.0 + cityscapeContrast) + 0.5, 0.0);
}

vec3 throughFog(vec3 color) {
  float fog = fogHere();
  if (fogEnabled && groundFogStrength > 0.0) {
    float low = 1.0 - clamp((vPlace.y - groundFogLevel) / groundFogHeight, 0.0, 1.0);
    fog = clamp(fog + low * low * groundFogStrength, 0.0, 1.0);
  }
  return mix(color, fogColor, fog);
}

void main() {
  float block = cellHash(floor(0.01 * vPlace.xz));
  float wall = 1.0 - abs(vNormal.y);
  Window window;
  bool hasWindow = wall > 0.5 && findWindow(block, window);
  if (bloomMode) {
    gl_FragColor = vec4(hasWindow ? glowOf(window, wall) : vec3(0.0), 1.0);
    return;
  }
  vec3 color = lightUp(wallColor(block, heightHere()), window, hasWindow, wall);
  gl_FragColor = vec4(mix(skyMid, throughFog(fadeAway(grade(color), vWorld)), opacity), 1.0);
}

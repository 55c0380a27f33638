// Screen-space reflections: adds what a smooth surface would mirror, as far as that is in the picture.
uniform sampler2D tDiffuse;
uniform sampler2D tDepth;
uniform vec2 texelSize;
uniform mat4 cameraProjMatrix;
uniform mat4 inverseProjectionMatrix;
uniform float ssrStrength;
uniform float ssrThickness;

varying vec2 vUv;

const int STEPS = 48;

vec3 viewAt(vec2 uv, float depth) {
  vec4 place = inverseProjectionMatrix * vec4(2.0 * vec3(uv, depth) - 1.0, 1.0);
  return place.xyz / place.w;
}

vec3 viewAt(vec2 uv) {
  return viewAt(uv, texture2D(tDepth, uv).x);
}

void main() {
  vec4 color = texture2D(tDiffuse, vUv);
  gl_FragColor = color;
  float depth = texture2D(tDepth, vUv).x;
  if (isSky(depth)) return;

  vec3 place = viewAt(vUv, depth);
  vec3 up = viewAt(vUv + vec2(0.0, texelSize.y)) - place;
  vec3 right = viewAt(vUv + vec2(texelSize.x, 0.0)) - place;
  vec3 normal = normalize(cross(up, right));
  vec3 looking = normalize(place);
  vec3 ray = reflect(looking, normal);

  vec3 at = place + 0.05 * ray;
  float stride = 0.2;
  for (int i = 0; i < STEPS; i++) {
    at += stride * ray;
    vec4 clip = cameraProjMatrix * vec4(at, 1.0);
    vec2 uv = clip.xy / clip.w * 0.5 + 0.5;
    if (uv != clamp(uv, 0.0, 1.0)) return;
    float found = texture2D(tDepth, uv).x;
    float behind = viewAt(uv, found).z - at.z;
    if (!isSky(found) && behind > 0.0 && behind < ssrThickness) {
      float grazing = 1.0 - max(dot(-looking, normal), 0.0);
      float share = (1.0 - float(i) / float(STEPS)) * ssrStrength * pow(grazing, 4.0);
      gl_FragColor.rgb = mix(color.rgb, texture2D(tDiffuse, uv).rgb, share);
      return;
    }
    stride *= 1.08;
  }
}

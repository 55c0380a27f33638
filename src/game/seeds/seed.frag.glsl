uniform float fadeStart; // distance from which seeds are invisible
uniform float fadeEnd; // distance up to which seeds are opaque

varying vec3 vNormal;
varying vec3 vToViewer;
varying vec2 vTraits;

void main() {
  float distance = length(vToViewer);
  vec3 normal = normalize(vNormal);
  float sky = 0.5 + 0.5 * normal.y;
  float rim = 1.0 - max(dot(normal, vToViewer / distance), 0.0);

  vec3 gold = mix(vec3(1.0, 0.8, 0.0), vec3(1.0, 0.88, 0.0), vTraits.x);
  vec3 color = gold * mix(vec3(0.85, 0.62, 0.5), vec3(1.0), sky) + vec3(0.0, 0.15, 0.5) * vTraits.y * rim;
  gl_FragColor = vec4(color, 1.0 - smoothstep(fadeEnd, fadeStart, distance));
}

uniform vec3 baseColor;
uniform vec3 highlightColor;
uniform float highlightIntensity;

varying vec3 vNormal; // normal in camera space, like the sun: it shines from above the viewer's shoulder
varying vec3 vWorld;
varying float vWing;

void main() {
  float sun = max(dot(vNormal, normalize(vec3(0.5, 1.0, 0.3))), 0.0);
  float facing = max(dot(normalize(cameraPosition - vWorld), vNormal), 0.0);
  float rim = (1.0 - facing) * (1.0 - facing) * (1.0 - facing);
  vec3 color = baseColor * (0.3 + 0.4 * sun) + highlightColor * (rim * highlightIntensity + vWing * 0.08 * sun);
  gl_FragColor = vec4(color, 1.0);
}

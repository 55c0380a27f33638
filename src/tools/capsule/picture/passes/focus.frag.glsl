// Depth of field: blurs more the farther a place is from the focus, by two rings of eight samples.
uniform sampler2D tDiffuse;
uniform sampler2D tDepth;
uniform vec2 texelSize;
uniform float dofFocusDistance;
uniform float dofAperture;
uniform float dofMaxBlur;

varying vec2 vUv;

const float EIGHTH = 0.7853981;

void main() {
  vec4 color = texture2D(tDiffuse, vUv);
  gl_FragColor = color;
  float depth = texture2D(tDepth, vUv).x;
  float blur = clamp(abs(distanceOf(depth) - dofFocusDistance) * dofAperture, 0.0, dofMaxBlur);
  if (isSky(depth) || blur < 0.01) return;

  vec3 sum = color.rgb;
  for (int k = 0; k < 8; k++) {
    float outer = float(k) * EIGHTH;
    float inner = outer + 0.5 * EIGHTH;
    sum += texture2D(tDiffuse, vUv + vec2(cos(outer), sin(outer)) * blur * texelSize).rgb;
    sum += texture2D(tDiffuse, vUv + vec2(cos(inner), sin(inner)) * 0.5 * blur * texelSize).rgb;
  }
  gl_FragColor.rgb = sum / 17.0;
}

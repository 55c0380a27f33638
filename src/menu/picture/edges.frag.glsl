uniform sampler2D tDiffuse;
uniform sampler2D tDepth;
uniform sampler2D tWindowBloom;
uniform vec2 texelSize;
uniform float cameraNear;
uniform float cameraFar;
uniform float windowBloomStrength;

varying vec2 vUv;

float distanceAt(vec2 uv) {
  float depth = texture2D(tDepth, uv).x;
  return cameraNear * cameraFar / (cameraFar - depth * (cameraFar - cameraNear));
}

void main() {
  vec4 color = texture2D(tDiffuse, vUv);
  float away = distanceAt(vUv);

  // Edges are brightened, the more the farther away they are: roofs of the city stand out, boards close by hardly
  // change. The sky has no edges. Bright pixels stay as they are, so that no tower shows through a cloud before it.
  if (texture2D(tDepth, vUv).x < 0.9999) {
    vec2 x = vec2(texelSize.x, 0.0);
    vec2 y = vec2(0.0, texelSize.y);
    float jump = abs(distanceAt(vUv - x) - distanceAt(vUv + x)) + abs(distanceAt(vUv + y) - distanceAt(vUv - y));
    float edge = clamp(jump * away * away * 0.0015, 0.0, 1.0);
    color.rgb *= 1.0 + 0.5 * edge * (1.0 - smoothstep(0.3, 0.6, color.g));
  }

  // The glow is only added in the distance, so that no window shines through a board.
  color.rgb += texture2D(tWindowBloom, vUv).rgb * windowBloomStrength * smoothstep(8.0, 15.0, away);
  gl_FragColor = color;
}

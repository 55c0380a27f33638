// Copies the drawn scene without postprocessing, a little brighter where the distance changes.
uniform sampler2D tPicture;
uniform sampler2D tDepth;
uniform vec2 texelSize;
uniform float edgeStrength; // 0: unchanged

varying vec2 vUv;

float distanceAt(vec2 uv) {
  return distanceOf(texture2D(tDepth, uv).x);
}

void main() {
  vec4 color = texture2D(tPicture, vUv);
  float depth = texture2D(tDepth, vUv).x;
  if (edgeStrength > 0.0 && !isSky(depth)) {
    vec2 x = vec2(texelSize.x, 0.0);
    vec2 y = vec2(0.0, texelSize.y);
    float jump = abs(distanceAt(vUv - x) - distanceAt(vUv + x)) + abs(distanceAt(vUv - y) - distanceAt(vUv + y));
    float away = distanceOf(depth);
    color.rgb *= 1.0 + edgeStrength * clamp(jump * away * away * 0.0015, 0.0, 1.0);
  }
  gl_FragColor = color;
}

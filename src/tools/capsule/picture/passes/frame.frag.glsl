// Draws a frame with round corners. Lengths are shares of the picture's height.
uniform sampler2D tDiffuse;
uniform sampler2D tForegroundMask;
uniform vec2 texelSize;
uniform float frameBorderWidth;
uniform float frameCornerRadius;
uniform vec3 frameColor;

varying vec2 vUv;

void main() {
  vec2 extent = vec2(texelSize.y / texelSize.x, 1.0); // width divided by height
  vec2 corner = abs((vUv - 0.5) * extent) - (0.5 * extent - frameBorderWidth) + frameCornerRadius;
  float outside = length(max(corner, 0.0)) + min(max(corner.x, corner.y), 0.0) - frameCornerRadius;
  float soft = 1.5 * texelSize.y;
  float share = smoothstep(-soft, soft, outside) * (1.0 - texture2D(tForegroundMask, vUv).r); // birds cover it
  gl_FragColor = vec4(mix(texture2D(tDiffuse, vUv).rgb, frameColor, share), 1.0);
}

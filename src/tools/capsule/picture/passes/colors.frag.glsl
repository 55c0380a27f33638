uniform sampler2D tDiffuse;
uniform float brightness;
uniform float contrast;
uniform float saturation;

varying vec2 vUv;

void main() {
  vec4 color = texture2D(tDiffuse, vUv);
  vec3 graded = (color.rgb + brightness - 0.5) * (1.0 + contrast) + 0.5;
  float grey = dot(graded, vec3(0.299, 0.587, 0.114));
  gl_FragColor = vec4(mix(vec3(grey), graded, 1.0 + saturation), color.a);
}

uniform sampler2D map;
uniform bool hasMap;
uniform float brightness;

varying vec2 vUv;

void main() {
  if (hasMap && texture2D(map, vUv).a < 0.1) discard;
  gl_FragColor = vec4(vec3(brightness), 1.0);
}

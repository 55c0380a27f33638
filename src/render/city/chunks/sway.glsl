// A slow wind, from upright to leaning towards positive x and z and back in about 12.6 seconds. Neighbours differ.
uniform float time;

float windAt(vec3 world) {
  return 0.15 * sin(0.5 * time + 0.05 * world.x + 0.07 * world.z) + 0.15;
}

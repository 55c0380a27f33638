// Strength of the wind that bends plants at a place, 0 to 0.3. It rises and falls within about 12.6 seconds, with a
// shift from place to place.
uniform float time;

float windAt(vec3 world) {
  return 0.15 * sin(0.5 * time + 0.05 * world.x + 0.07 * world.z) + 0.15;
}

// The edge of the city, where everything melts into the fog.
uniform vec2 worldEdgeMin;
uniform vec2 worldEdgeMax;
uniform float edgeFadeWidth; // width of the strip that fades, for a camera 1 km away

// How clearly a place is seen from `eye`: 1 well inside the city, 0 at its edge and beyond. The strip in between is the
// wider the farther away it is, so that the end of the city looks like haze, and nothing near disappears. Height counts
// only half, since the bird sees what lies below it as near.
float clearnessAtEdge(vec3 place, vec3 eye) {
  const float NEAR = 100.0; // m
  const float BEYOND = 30.0; // m, how far houses near the camera may stand out of the city
  float away = length((place - eye) * vec3(1.0, 0.5, 1.0));
  float width = max(edgeFadeWidth * (away - NEAR) / (1000.0 - NEAR), 1.0);
  vec2 inside = min(place.xz - worldEdgeMin, worldEdgeMax - place.xz);
  vec2 clearness = smoothstep(min(width - BEYOND, 0.0), width, inside);
  return clearness.x * clearness.y;
}

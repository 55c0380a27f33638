// Depths at the four corners of a square around the point.
vec4 diagonalDepths(float reach) {
  float side = 0.707 * reach;
  return vec4(
    readDepth(vec2(-side, -side)),
    readDepth(vec2(side, -side)),
    readDepth(vec2(-side, side)),
    readDepth(vec2(side, side))
  );
}

// Moves the wings of a small pigeon without a skeleton. Vertices farther than `wingThreshold` from the middle belong to
// a wing, which turns about a hinge beside the body. The tips follow with a delay, and now and then the bird glides.
uniform float wingThreshold;
uniform float pivotOffset;
uniform float flapDirection;
uniform float downstrokeSharpness;
uniform float upstrokeSharpness;
uniform float upstrokeAmplitude;
uniform float downstrokeAmplitude;
uniform float secondaryBendAmount;
uniform float flickIntensity;
uniform float apexFlickIntensity;
uniform float tipAmplitudeBoost;
uniform float wingTMultiplier;
uniform float waveDelayMultiplier;
uniform float sweepIntensity;
uniform float twistIntensity;

// Largest angle of a wing in radians. The wings get close to each other above the back, but never cross.
const float HIGHEST = 1.2;

struct WingBeat {
  float time; // seconds
  float offset; // shifts the phase, so that birds don't move in step
  float speed; // radians per second
  float amount; // radians
  float asymmetry; // factor on the strokes of the left wing
  float glide; // tendency to glide, 0 to 1
  float glideOffset; // radians
  float haste; // 0: the tail is wide, 1: it is narrow
};

// Two pseudo-random numbers in [0, 1) for a bird, by which birds differ. They depend only on its `offset`.
vec2 wingCharacter(float offset) {
  return fract(sin(offset * vec2(43.758, 78.123)) * vec2(28943.0, 45678.0));
}

// Height of the wings during a beat, -1 to 1. It changes with a different sharpness above and below the rest position.
float wingStroke(float phase) {
  float height = sin(phase);
  return pow(max(height, 0.0), upstrokeSharpness) - pow(max(-height, 0.0), downstrokeSharpness);
}

// Position along the wing: 0 on the body, 1 towards the tip.
float wingSpan(float x) {
  return clamp((abs(x) - wingThreshold) * wingTMultiplier, 0.0, 1.0);
}

float wingGlide(WingBeat beat, vec2 character) {
  float likes = clamp(beat.glide, 0.0, 1.0);
  float mood = mix(character.x, character.y, 0.35);
  float amount = clamp(likes + 0.35 * step(character.x, 0.4 + 0.3 * likes), 0.0, 1.0);
  float phase = beat.time * (0.3 + 0.45 * amount) + beat.glideOffset + 0.75 * beat.offset;
  float wish = clamp(0.5 + 0.5 * sin(phase) + 0.2 * sin(0.6 * phase + 6.28318 * mood), 0.0, 1.0);
  return amount * smoothstep(0.55, 0.9 + 0.05 * mood, wish);
}

// Moves a vertex of the resting bird to its place in the current beat.
vec3 beatWings(vec3 at, WingBeat beat) {
  float tail = smoothstep(0.02, 0.16, -at.z);
  vec3 moved = vec3(at.x * mix(1.0, mix(1.15, 0.75, beat.haste), tail), at.yz);
  vec2 character = wingCharacter(beat.offset);
  float phase = (beat.time + beat.offset) * beat.speed * (1.0 + 0.18 * (character.y - 0.5));
  moved.z -= 0.012 * sin(phase); // each beat pushes the body forward
  if (abs(at.x) <= wingThreshold) return moved;

  float side = sign(at.x);
  float span = wingSpan(at.x);
  float tipward = sin(1.5707963 * span);
  float vigour = mix(1.0, 0.18 + 0.1 * span, wingGlide(beat, character));

  float late = phase - waveDelayMultiplier * span + (1.0 - beat.asymmetry) * 0.35 * side;
  float flick = sin(1.2 * late - 0.6 * span) * smoothstep(0.0, 1.0, span) * flickIntensity;
  float tip = wingStroke(late) + flick * (sin(late) < 0.0 ? 1.0 : 0.4);
  float stroke = mix(wingStroke(phase), tip, tipward);
  stroke += sin(6.0 * late + 2.2 * span) * apexFlickIntensity * smoothstep(0.5, 0.95, max(stroke, 0.0)) * vigour;

  float angle = stroke * beat.amount * (1.0 + tipward * tipAmplitudeBoost) * flapDirection * vigour;
  angle *= (side > 0.0 ? beat.asymmetry : 1.0) * (stroke > 0.0 ? upstrokeAmplitude : downstrokeAmplitude) * side;
  angle = HIGHEST * tanh(angle / HIGHEST);
  float hinge = side * pivotOffset;
  vec2 arm = vec2(moved.x - hinge, moved.y);
  moved.x = hinge + arm.x * cos(angle) - arm.y * sin(angle);
  moved.y = arm.x * sin(angle) + arm.y * cos(angle);

  float raised = max(stroke, 0.0);
  moved.y += side * sin(3.14159 * span) * secondaryBendAmount * sin(late + 1.5 * span) * vigour * raised;
  moved.z += sin(late) * sweepIntensity * tipward * vigour;
  float twist = sin(late + 0.5) * span * twistIntensity * vigour * (0.3 + 0.7 * raised);
  moved.z += at.y > 0.0 ? twist : -twist;
  return moved;
}

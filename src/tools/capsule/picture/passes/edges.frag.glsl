// Draws outlines where the depth or the normal of a surface jumps. Buildings have their own settings, everything else
// shares the others.
uniform sampler2D tPicture;
uniform sampler2D tDepth;
uniform sampler2D tBuildingDepth;
uniform sampler2D tPigeonDepth;
uniform sampler2D tNormal;
uniform vec2 texelSize;
uniform mat4 inverseProjectionMatrix;
uniform mat4 inverseViewMatrix;
uniform vec3 cameraWorldPos;

uniform bool edgeEnabled;
uniform float edgeBuildingStrength;
uniform bool edgeDarken;
uniform vec3 edgeColor;
uniform float edgeThickness;
uniform float edgeNormalStrength;
uniform float edgeSceneStrength;
uniform bool sceneEdgesPigeonsOnly;
uniform bool sceneEdgeDarken;
uniform vec3 sceneEdgeColor;
uniform float sceneEdgeThickness;
uniform float sceneEdgeNormalStrength;

varying vec2 vUv;

/** Strength of an outline by the jump in depth. Raw depths are compared, so far away only large steps count. */
float depthJump(sampler2D depths, vec2 reach, float away) {
  vec2 x = vec2(reach.x, 0.0);
  vec2 y = vec2(0.0, reach.y);
  float jump = abs(texture2D(depths, vUv - x).x - texture2D(depths, vUv + x).x) +
    abs(texture2D(depths, vUv - y).x - texture2D(depths, vUv + y).x);
  return clamp(jump * away * away * 0.01 * (0.5 + vUv.y), 0.0, 1.0);
}

float normalJump(vec2 reach) {
  vec2 x = vec2(reach.x, 0.0);
  vec2 y = vec2(0.0, reach.y);
  float jump = distance(texture2D(tNormal, vUv - x).rgb, texture2D(tNormal, vUv + x).rgb) +
    distance(texture2D(tNormal, vUv - y).rgb, texture2D(tNormal, vUv + y).rgb);
  return clamp(jump * 1.5, 0.0, 1.0);
}

float fadeOut(float away) {
  return 1.0 - smoothstep(0.3 * cameraFar, 0.8 * cameraFar, away);
}

/** Whether an object with this depth is here, and nothing covers it. */
bool isVisible(float ownDepth, float depth) {
  return ownDepth < 0.9999 && ownDepth - depth < 0.001;
}

vec3 placeAt(float depth) {
  vec4 view = inverseProjectionMatrix * vec4(2.0 * vec3(vUv, depth) - 1.0, 1.0);
  return (inverseViewMatrix * vec4(view.xyz / view.w, 1.0)).xyz;
}

vec3 draw(vec3 color, float edge, float strength, bool darkens, vec3 ink) {
  return darkens ? mix(color, ink, edge * strength) : color * (1.0 + edge * strength);
}

void main() {
  vec4 color = texture2D(tPicture, vUv);
  float depth = texture2D(tDepth, vUv).x;
  gl_FragColor = color;
  if (!edgeEnabled || isSky(depth)) return;

  vec2 buildingReach = texelSize * edgeThickness;
  vec2 sceneReach = texelSize * sceneEdgeThickness;
  float away = distanceOf(depth);
  vec3 normal = texture2D(tNormal, vUv).rgb;
  float bends = dot(normal, normal) < 0.01 ? 0.0 : fadeOut(away);

  float buildingDepth = texture2D(tBuildingDepth, vUv).x;
  bool isBuilding = isVisible(buildingDepth, depth);
  if (isBuilding) {
    float buildingAway = distanceOf(buildingDepth);
    float edge = depthJump(tBuildingDepth, buildingReach, buildingAway) * fadeOut(buildingAway) +
      normalJump(buildingReach) * bends * edgeNormalStrength;
    edge = clamp(edge, 0.0, 1.0);
    if (edge > 0.0) edge *= 1.0 - distanceFade(placeAt(buildingDepth), cameraWorldPos);
    color.rgb = draw(color.rgb, edge, edgeBuildingStrength, edgeDarken, edgeColor);
  } else if (!sceneEdgesPigeonsOnly || isVisible(texture2D(tPigeonDepth, vUv).x, depth)) {
    float edge = depthJump(tDepth, sceneReach, away) * fadeOut(away) +
      normalJump(sceneReach) * bends * sceneEdgeNormalStrength;
    color.rgb = draw(color.rgb, clamp(edge, 0.0, 1.0), edgeSceneStrength, sceneEdgeDarken, sceneEdgeColor);
  }
  gl_FragColor = color;
}

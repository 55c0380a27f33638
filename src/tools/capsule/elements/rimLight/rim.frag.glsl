// Edges that one sees at a grazing angle shine. The direction is the screen's own: x right, y up, z to the viewer.
vec3 rimNormal = normalize(vNormal);
float rim = pow(1.0 - max(dot(normalize(vViewPosition), rimNormal), 0.0), rimPower);
rim *= mix(1.0, 0.5 + 0.5 * dot(rimNormal, rimDir), rimDirectional);
gl_FragColor.rgb += rimColor * rim * rimIntensity;

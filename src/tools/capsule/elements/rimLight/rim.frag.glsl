// Brightens surfaces that are seen at a grazing angle. `rimDir` is in view space: x right, y up, z towards the viewer.
vec3 rimNormal = normalize(vNormal);
float rim = pow(1.0 - max(dot(normalize(vViewPosition), rimNormal), 0.0), rimPower);
rim *= mix(1.0, 0.5 + 0.5 * dot(rimNormal, rimDir), rimDirectional);
gl_FragColor.rgb += rimColor * rim * rimIntensity;

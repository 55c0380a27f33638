// Lights that only the posed bird has. They are added after all conversions of colour, which must not change them.
vec3 plumage = diffuseColor.rgb;
gl_FragColor.rgb += uVtuberAmbientColor * uVtuberAmbientIntensity * plumage;

vec3 keyDirection = normalize(mat3(viewMatrix) * uVtuberKeyDir);
gl_FragColor.rgb += uVtuberKeyColor * uVtuberKeyIntensity * max(dot(normal, keyDirection), 0.0) * plumage;

// Rim light on the edges that would be seen from a view turned by `uRimAngle` around the bird.
float rimTurn = radians(uRimAngle);
vec3 eye = normalize(vViewPosition);
eye.xz = mat2(cos(rimTurn), -sin(rimTurn), sin(rimTurn), cos(rimTurn)) * eye.xz;
gl_FragColor.rgb += uRimColor * uRimStrength * pow(1.0 - min(abs(dot(normal, eye)), 1.0), uRimPower);

if (uBodyTintEnabled) {
  float blend = max(uBodyTintBlend, 1e-4);
  float band = smoothstep(uBodyTintMinY - blend, uBodyTintMinY + blend, vLocalY) *
    (1.0 - smoothstep(uBodyTintMaxY - blend, uBodyTintMaxY + blend, vLocalY));
  gl_FragColor.rgb *= uBodyTintColor * band;
}

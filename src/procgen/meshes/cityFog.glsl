#ifdef USE_FOG
  float haze = clamp(1.0 - exp(-cityFogDensity * vFogDepth), 0.0, 1.0);
  haze = max(haze, smoothstep(2150.0, 2750.0, vFogDepth));
  gl_FragColor.rgb = mix(gl_FragColor.rgb, cityFogColor, haze);
  gl_FragColor.a *= clearnessAtEdge(vPlace, cameraPosition);
#endif

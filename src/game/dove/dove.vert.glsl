varying vec3 doveNormal;
varying vec3 doveWorldNormal;

layout(location = 0) in vec3 position;
layout(location = 1) in vec3 within;    // position in the quad; shape, plus a random fraction per quad
layout(location = 2) in vec4 colour;
layout(location = 3) in float ground;  // height of the ground below it, or more if the fragment shader looks it up
out vec3 inside;
out vec4 light;
out vec3 place;
flat out vec3 sunward;                  // direction to the sun relative to the quad: right, up, towards the camera
out float above;                        // share of a soft particle that is visible: none below the ground
#ifdef SIMPLE_SHADERS
out vec3 shaded;                        // final colours of smoke in the shade and in the sun
out vec3 sunny;
#endif

void main() {
    inside = within;
    light = colour;
    place = position;
    vec3 right = normalize(vec3(ViewProjection[0][0], ViewProjection[1][0], ViewProjection[2][0]));
    vec3 up = normalize(vec3(ViewProjection[0][1], ViewProjection[1][1], ViewProjection[2][1]));
    sunward = vec3(dot(right, Sun.xyz), dot(up, Sun.xyz), dot(normalize(Eye.xyz - position), Sun.xyz));
    above = (position.y - ground) * 1.4 + .1;
#ifdef SIMPLE_SHADERS
    shaded = developed(hazed(colour.rgb * dayLight() * .62, position, 1.));
    sunny = developed(hazed(colour.rgb * dayLight() * 1.17, position, 1.));
#endif
    gl_Position = ViewProjection * vec4(position, 1);
}

layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec4 colour;
layout(location = 3) in vec4 material;
layout(location = 4) in vec4 row0;      // rows of the instance's matrix
layout(location = 5) in vec4 row1;
layout(location = 6) in vec4 row2;
layout(location = 7) in vec4 tint;      // w: 0 for scenery, 1 to draw an outline
out vec3 place;
out float slight;                       // 1 for slim parts that fade out in front of the camera
#ifdef SIMPLE_SHADERS
out vec4 paint;                         // as in albedo.frag
out vec4 form;
#else
out vec3 facing;
out vec3 albedo;
out vec4 matter;                        // texture layer, gloss, glow, rim
#endif

void main() {
    vec4 q = vec4(position, 1);
    place = vec3(dot(row0, q), dot(row1, q), dot(row2, q));
    vec3 turned = vec3(dot(row0.xyz, normal), dot(row1.xyz, normal), dot(row2.xyz, normal));
#ifdef SIMPLE_SHADERS
    paint = painted(linear(colour.rgb) * tint.rgb, material.x, material.y / 255.);
    form = formed(turned, material.z / 255., tint.w);
#else
    facing = turned;
    albedo = linear(colour.rgb) * tint.rgb;
    matter = vec4(material.x, material.yz / 255., tint.w);
#endif
    slight = material.w / 255.;
    gl_Position = ViewProjection * vec4(place, 1);
    vec2 kept = uncovered(place);
    gl_ClipDistance[0] = kept.x;
    gl_ClipDistance[1] = kept.y;
}

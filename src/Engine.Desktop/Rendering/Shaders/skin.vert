layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec4 colour;
layout(location = 3) in vec4 material;  // first bone, second bone, weight of the first, kind of tint
uniform samplerBuffer bones;            // three rows per bone, then the player's tint and hit flash
uniform int first;                      // start of the bodies of this draw call
uniform int stride;
out vec3 place;
out float slight;
#ifdef SIMPLE_SHADERS
out vec4 paint;
out vec4 form;
#else
out vec3 facing;
out vec3 albedo;
out vec4 matter;
#endif

void main() {
    int body = first + gl_InstanceID * stride;
    int a = body + int(material.x) * 3, b = body + int(material.y) * 3;
    float w = material.z / 255.;
    vec4 row0 = mix(texelFetch(bones, b), texelFetch(bones, a), w);
    vec4 row1 = mix(texelFetch(bones, b + 1), texelFetch(bones, a + 1), w);
    vec4 row2 = mix(texelFetch(bones, b + 2), texelFetch(bones, a + 2), w);
    vec4 tint = texelFetch(bones, body + stride - 1);
    vec4 q = vec4(position, 1);
    place = vec3(dot(row0, q), dot(row1, q), dot(row2, q));
    vec3 turned = vec3(dot(row0.xyz, normal), dot(row1.xyz, normal), dot(row2.xyz, normal));
    vec3 own = linear(colour.rgb);
    bool glowing = material.w > 100. && material.w < 200., tinted = material.w > 200.;
    own = tinted ? own * tint.rgb : glowing ? mix(own, tint.rgb * 1.6, .35) : own;
    float gloss = tinted ? .45 : .3, glow = glowing ? .75 : 0.;
#ifdef SIMPLE_SHADERS
    paint = painted(mix(own, vec3(1, .14, .08), tint.w * .6), 0., gloss);
    form = formed(turned, max(glow, tint.w * .6), 1.);
#else
    facing = turned;
    albedo = own;
    matter = vec4(0., gloss, glow, 1. + tint.w);
#endif
    slight = 0.;
    gl_Position = ViewProjection * vec4(place, 1);
    gl_ClipDistance[0] = gl_ClipDistance[1] = 1.;
}

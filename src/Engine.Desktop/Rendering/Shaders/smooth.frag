in vec2 uv;
out vec4 outColour;
uniform sampler2D picture, glow;
#ifdef TRANSPARENT
uniform sampler2D depth;
#endif

float light(vec3 c) { return dot(c, vec3(.3, .59, .11)); }

// Blurs along edges, where steps would show, and sharpens all else, since the picture is enlarged after this; draws the
// outlines of fighters; adds the glow.
void main() {
    vec2 pixel = 1. / vec2(textureSize(picture, 0));
    vec4 here = texelFetch(picture, ivec2(gl_FragCoord.xy), 0);
    vec4 a = textureLod(picture, uv + vec2(-.5, -.5) * pixel, 0.), b = textureLod(picture, uv + vec2(.5, -.5) * pixel, 0.);
    vec4 c = textureLod(picture, uv + vec2(-.5, .5) * pixel, 0.), d = textureLod(picture, uv + vec2(.5, .5) * pixel, 0.);
    float la = light(a.rgb), lb = light(b.rgb), lc = light(c.rgb), ld = light(d.rgb), l = light(here.rgb);
    float least = min(l, min(min(la, lb), min(lc, ld))), most = max(l, max(max(la, lb), max(lc, ld)));
    vec3 colour = here.rgb + (here.rgb - (a.rgb + b.rgb + c.rgb + d.rgb) * .25) * .9;
    if (most - least > max(.04, most * .09)) {
        vec2 along = vec2(lc + ld - la - lb, la + lc - lb - ld);
        along = clamp(along / (min(abs(along.x), abs(along.y)) + .03), -4., 4.) * pixel;
        vec3 close = .5 * (textureLod(picture, uv - along * .167, 0.).rgb + textureLod(picture, uv + along * .167, 0.).rgb);
        vec3 wide = close * .5 + .25 * (textureLod(picture, uv - along * .5, 0.).rgb + textureLod(picture, uv + along * .5, 0.).rgb);
        float w = light(wide);
        colour = w < least || w > most ? close : wide;
    }
    float share = (a.a + b.a + c.a + d.a) * .5;         // of fighter around a pixel of one
    if (abs(here.a - .5) < .02 && share < .98) colour *= mix(.35, 1., smoothstep(.5, 1., share));
    colour = 1. - (1. - colour) * (1. - textureLod(glow, uv, 0.).rgb * 3.2);
#ifdef TRANSPARENT
    outColour = vec4(colour, textureLod(depth, uv, 0.).r >= 1. ? 0. : 1.);
#else
    outColour = vec4(colour * (1. - dot(uv - .5, uv - .5) * .5), 1.);
#endif
}

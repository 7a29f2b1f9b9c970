in vec2 uv;
in vec4 corners;                            // half a pixel to the left, bottom, right and top
flat in vec2 pixel;
out vec4 outColour;
uniform sampler2D picture, glow;
#ifdef TRANSPARENT
uniform sampler2D depth;
#endif

float light(vec3 c) { return c.r * .35 + c.g * .65; }

// Blurs along edges, where steps would show, and sharpens all else, since the picture is enlarged after this; draws the
// outlines of fighters; adds the glow.
void main() {
    vec4 here = texelFetch(picture, ivec2(gl_FragCoord.xy), 0);
    vec4 a = textureLod(picture, corners.xy, 0.), b = textureLod(picture, corners.zy, 0.);
    vec4 c = textureLod(picture, corners.xw, 0.), d = textureLod(picture, corners.zw, 0.);
    float la = light(a.rgb), lb = light(b.rgb), lc = light(c.rgb), ld = light(d.rgb), l = light(here.rgb);
    float least = min(l, min(min(la, lb), min(lc, ld))), most = max(l, max(max(la, lb), max(lc, ld)));
    vec3 colour = here.rgb + (here.rgb - (a.rgb + b.rgb + c.rgb + d.rgb) * .25) * .9;
    if (most - least > max(.04, most * .09)) {
        vec2 along = vec2(lc + ld - la - lb, la + lc - lb - ld);
        along = clamp(along / (min(abs(along.x), abs(along.y)) + .03), -4., 4.) * pixel;
        colour = .5 * (textureLod(picture, uv - along * .3, 0.).rgb + textureLod(picture, uv + along * .3, 0.).rgb);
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

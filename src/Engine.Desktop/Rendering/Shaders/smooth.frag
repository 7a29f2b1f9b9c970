in vec2 uv;
flat in ivec2 last;
out vec4 outColour;
uniform sampler2D picture, glow;
#ifdef TRANSPARENT
uniform sampler2D depth;
#endif

float light(vec3 c) { return c.r * .35 + c.g * .65; }

// Blurs along edges, where steps would show, and sharpens all else, since the picture is enlarged after this; draws the
// outlines of fighters; adds the glow.
void main() {
    ivec2 at = ivec2(gl_FragCoord.xy), low = max(at - 1, 0), high = min(at + 1, last);
    vec4 here = texelFetch(picture, at, 0);
    vec4 a = texelFetch(picture, ivec2(low.x, at.y), 0), b = texelFetch(picture, ivec2(high.x, at.y), 0);
    vec4 c = texelFetch(picture, ivec2(at.x, low.y), 0), d = texelFetch(picture, ivec2(at.x, high.y), 0);
    vec4 across = a + b, upright = c + d, around = across + upright;
    float la = light(a.rgb), lb = light(b.rgb), lc = light(c.rgb), ld = light(d.rgb), l = light(here.rgb);
    float least = min(l, min(min(la, lb), min(lc, ld))), most = max(l, max(max(la, lb), max(lc, ld)));
    vec3 colour = here.rgb * 1.7 - around.rgb * .175;
    vec2 slope = abs(vec2(la - lb, lc - ld));
    if (most - least > max(.04, most * .09)) {
        slope /= slope.x + slope.y + .03;
        colour = here.rgb * (1. - .6 * (slope.x + slope.y)) + (across.rgb * slope.y + upright.rgb * slope.x) * .3;
    }
    float share = around.a * .5;                        // of fighter around a pixel of one
    if (abs(here.a - .5) < .02 && share < .98) colour *= mix(.35, 1., smoothstep(.5, 1., share));
    colour = 1. - (1. - colour) * (1. - textureLod(glow, uv, 0.).rgb * 3.2);
#ifdef TRANSPARENT
    outColour = vec4(colour, textureLod(depth, uv, 0.).r >= 1. ? 0. : 1.);
#else
    outColour = vec4(framed(colour, uv), 1);
#endif
}

in vec2 fromMiddle;
in vec2 pixel;
in vec2 texel;
in vec4 colour;
flat in vec2 halfSize;
flat in vec4 edge;
flat in vec4 cut;
flat in vec4 form;                          // radius, border width, softness, kind (enum QuadKind)
flat in vec2 part;                          // visible share, corner radius of the clip area
out vec4 outColour;                         // premultiplied
uniform sampler2D image;                    // glyphs and sprites, or the image of a camera

// Signed distance to a rounded box.
float beyond(vec2 p, vec2 halfSize, float radius) {
    vec2 q = abs(p) - halfSize + radius;
    return length(max(q, 0.)) + min(max(q.x, q.y), 0.) - radius;
}

// 1 within the visible share, clockwise from the top, with a soft edge of one pixel.
float reached(vec2 p, float share) {
    if (share >= 1.) return 1.;
    float turn = atan(-p.x, p.y) / 6.2832 + .5;
    return clamp((share - turn) * 6.2832 * length(p) + .5, 0., 1.);
}

void main() {
    vec4 stored = texture(image, texel), c = colour;
#ifdef PLAIN_SPRITE
    outColour = stored * vec4(c.rgb, 1) * c.a;
#else
    float shown = part.y > 0. ? clamp(.5 - beyond(pixel - (cut.xy + cut.zw) * .5, (cut.zw - cut.xy) * .5, part.y), 0., 1.) : 1.;
    int kind = int(form.w + .5);
    float swept = reached(fromMiddle, part.x);
    if (kind == 1 || kind == 3) { outColour = stored * vec4(c.rgb, 1) * c.a * shown * swept; return; }

    float d = beyond(fromMiddle, halfSize, form.x), inside = clamp(.5 - d / max(form.z, .7), 0., 1.) * shown;
    if (form.z > 0.) inside *= inside;
    if (kind == 4) {
        inside *= swept * clamp((length(fromMiddle) - halfSize.x + form.y) / .8, 0., 1.);
        outColour = vec4(c.rgb, 1) * c.a * inside;
        return;
    }
    if (kind == 2) { outColour = stored * vec4(c.rgb, 1) * c.a * inside; return; }
    if (form.y > 0.) {
        float border = clamp(.5 + (d + form.y) / .9, 0., 1.) * edge.a;
        c = vec4(mix(c.rgb, edge.rgb, border), max(c.a, border));
    }
    outColour = vec4(c.rgb, 1) * c.a * inside;
#endif
}

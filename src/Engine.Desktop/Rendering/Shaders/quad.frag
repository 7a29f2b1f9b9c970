in vec2 fromMiddle;
in vec2 pixel;
in vec2 texel;
in vec4 colour;
flat in vec2 halfSize;
flat in vec4 edge;
flat in vec4 cut;
flat in vec4 form;                          // radius, border's width, softness, kind: that of the enum QuadKind
flat in float share;
out vec4 outColour;                         // premultiplied
uniform sampler2D glyphs, picture, sprites;

void main() {
    if (pixel.x < cut.x || pixel.y < cut.y || pixel.x > cut.z || pixel.y > cut.w) discard;
    int kind = int(form.w + .5);
    if (kind == 1) { outColour = vec4(colour.rgb, 1) * colour.a * texture(glyphs, texel).r; return; }
    if (kind == 3) { outColour = texture(sprites, texel) * vec4(colour.rgb, 1) * colour.a; return; }

    vec2 q = abs(fromMiddle) - halfSize + form.x;
    float d = length(max(q, 0.)) + min(max(q.x, q.y), 0.) - form.x;
    float inside = clamp(.5 - d / max(form.z, .7), 0., 1.);
    if (form.z > 0.) inside *= inside;
    if (kind == 4) {
        float turn = atan(-fromMiddle.x, fromMiddle.y) / 6.2832 + .5;
        inside *= step(turn, share) * clamp((length(fromMiddle) - halfSize.x + form.y) / .8, 0., 1.);
        outColour = vec4(colour.rgb, 1) * colour.a * inside;
        return;
    }
    vec4 c = colour;
    if (kind == 2) c.rgb *= texture(picture, texel).rgb;
    if (form.y > 0.) {
        float border = clamp(.5 + (d + form.y) / .9, 0., 1.) * edge.a;
        c = vec4(mix(c.rgb, edge.rgb, border), max(c.a, border));
    }
    outColour = vec4(c.rgb, 1) * c.a * inside;
}

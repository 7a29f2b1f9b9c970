in vec2 uv;
out vec4 outColour;
uniform sampler2D source;
uniform vec2 along;
uniform float threshold;

vec3 bright(vec2 at) {
    vec4 c = texture(source, at);
#ifndef FIRST
    return c.rgb;
#elif defined(SIMPLE_SHADERS)
    return c.rgb * c.rgb * max(0., c.a - .55) * 2.;  // alpha holds the glow
#else
    return max(c.rgb - threshold, 0.) / (1. + max(c.r, max(c.g, c.b)) * .15);
#endif
}

void main() {
    vec3 sum = vec3(0);
    float weight = 0.;
#if defined(FIRST) && defined(SIMPLE_SHADERS)
    for (int i = 0; i < 16; i++) sum += bright(uv + along * (vec2(i & 3, i >> 2) - 1.5));
    weight = 16.;
#else
    for (int i = -4; i <= 4; i++) {
        float k = exp(-float(i * i) / 7.);
        sum += bright(uv + along * float(i)) * k;
        weight += k;
    }
#endif
    outColour = vec4(sum / weight, 1);
}

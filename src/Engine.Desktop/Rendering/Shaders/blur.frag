in vec2 uv;
out vec4 outColour;
uniform sampler2D source;
#ifdef FIRST
uniform int part;
uniform float threshold;

vec3 bright(vec4 c) {
#ifdef SIMPLE_SHADERS
    return c.rgb * c.rgb * max(0., c.a - .55) * 2.;  // alpha holds the glow
#else
    return max(c.rgb - threshold, 0.) / (1. + max(c.r, max(c.g, c.b)) * .15);
#endif
}

// Includes every pixel: otherwise, the glow of small lights flickers when the camera moves.
void main() {
    vec3 sum = vec3(0);
    ivec2 corner = ivec2(uv * vec2(textureSize(source, 0)) + .5) - part / 2;
    for (int y = 0; y < part; y++)
        for (int x = 0; x < part; x++) sum += bright(texelFetch(source, corner + ivec2(x, y), 0));
    outColour = vec4(sum / float(part * part), 1);
}
#else
uniform vec2 along;

void main() {
    vec3 sum = vec3(0);
    float weight = 0.;
    for (int i = -4; i <= 4; i++) {
        float k = exp(-float(i * i) / 7.);
        sum += texture(source, uv + along * float(i)).rgb * k;
        weight += k;
    }
    outColour = vec4(sum / weight, 1);
}
#endif

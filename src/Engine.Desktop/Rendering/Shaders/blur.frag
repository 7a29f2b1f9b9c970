in vec2 uv;
out vec4 outColour;
uniform sampler2D source;
uniform vec2 along;
uniform float threshold;

void main() {
    vec3 sum = vec3(0);
    float weight = 0.;
    for (int i = -4; i <= 4; i++) {
        float k = exp(-float(i * i) / 7.);
        vec3 c = texture(source, uv + along * float(i)).rgb;
        if (threshold > 0.) c = max(c - threshold, 0.) / (1. + max(c.r, max(c.g, c.b)) * .15);
        sum += c * k;
        weight += k;
    }
    outColour = vec4(sum / weight, 1);
}

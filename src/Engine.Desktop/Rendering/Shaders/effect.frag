in vec3 inside;
in vec4 light;
in vec3 place;
layout(location = 0) out vec4 outColour;
#ifndef QUICK
layout(location = 1) out vec4 outNormal;
#endif

// The shape is a formula chosen by a number: the order is that of the enum Spark.
void main() {
    vec2 q = inside.xy;
    vec3 c = light.rgb;
    float r = length(q), a;
    int shape = int(inside.z + .5);
    if (shape == 0) a = pow(max(0., 1. - r), 2.2);
    else if (shape == 1) {
        a = smoothstep(1., .55, r);
        c *= .72 + .4 * clamp(dot(vec3(q, sqrt(max(0., 1. - r * r))), normalize(vec3(.35, .75, .5))), 0., 1.);
    }
    else if (shape == 2) {
        float x = abs(q.x);
        a = pow(max(0., 1. - x), 1.6) * smoothstep(-1., .7, q.y) * smoothstep(1., .93, q.y);
        c += vec3(1.1) * pow(max(0., 1. - x), 10.);
    }
    else if (shape == 3) a = smoothstep(1., .15, r) * .85;
    else if (shape == 4) a = smoothstep(.16, .0, abs(r - .8));
    else if (shape == 5) {
        float turn = atan(q.y, q.x);
        a = pow(max(0., 1. - r / (.45 + .55 * pow(abs(cos(turn * 2.5 + light.a * 9.)), 6.))), 1.4);
    }
    else a = smoothstep(1., .8, r);
    if (a <= .002) discard;

    bool solid = shape == 1 || shape == 3 || shape == 6;    // covers what is behind it; all others add light
    if (solid) {
        a *= light.a;
        c = hazed(c * (SkyColour.rgb * .8 + SunColour.rgb * .3), place);
    }
#ifdef QUICK
    outColour = solid ? vec4(developed(c) * a, a) : vec4(1. - exp(-c * a * SkyColour.w), 0.);
#else
    outColour = solid ? vec4(c * a, a) : vec4(c * a, 0.);
    outNormal = vec4(0);
#endif
}

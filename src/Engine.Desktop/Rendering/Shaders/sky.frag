in vec2 uv;
layout(location = 0) out vec4 outColour;
#ifndef SIMPLE_SHADERS
layout(location = 1) out vec4 outNormal;
#endif

void main() {
    vec4 q = InverseViewProjection * vec4(uv * 2. - 1., 1, 1);
    vec3 d = normalize(q.xyz / q.w - Eye.xyz), c = skyLight(d);
    if (d.y > .02) {
        vec2 p = d.xz / (d.y + .12) * 1.5 + Scene.x * .004, sunward = Sun.xz * .16;
        float f = 0., lit = 0., a = .5;
        for (int i = 0; i < CLOUDS; i++) {
            f += a * noise(p);
#ifndef SIMPLE_SHADERS
            lit += a * noise(p + sunward * exp2(float(i)));
#endif
            p = p * 2.03 + 7.;
            a *= .5;
        }
#ifdef SIMPLE_SHADERS
        lit = f - .1;
#endif
        float cover = smoothstep(.48, .66, f) * smoothstep(.02, .22, d.y);
        float shade = clamp(.62 + (f - lit) * 3.4 - smoothstep(.6, .95, f) * .5, 0., 1.);    // lit where it gets thinner towards the sun
        vec3 cloud = mix(vec3(.66, .74, .92), vec3(1.95, 1.78, 1.55), shade);
        c = mix(c, cloud * mix(vec3(.13, .09, .17), vec3(1), SunColour.w), cover * .93);
        if (SunColour.w < .5) c += vec3(.8, .9, 1.2) * step(.9975, hash(floor(d.xz / (d.y + .3) * 190.))) * (1. - cover) * d.y;
    }
#ifdef SIMPLE_SHADERS
    outColour = vec4(developed(c), 0);
#else
    outColour = vec4(c, 1);
    outNormal = vec4(.5, .5, .5, 0);
#endif
}

in vec2 uv;
layout(location = 0) out vec4 outColour;
#ifndef QUICK
layout(location = 1) out vec4 outNormal;
#endif

float noise(vec2 p) {
    vec2 i = floor(p), f = fract(p);
    f = f * f * (3. - 2. * f);
    return mix(mix(hash(i), hash(i + vec2(1, 0)), f.x), mix(hash(i + vec2(0, 1)), hash(i + vec2(1, 1)), f.x), f.y);
}

void main() {
    vec4 q = InverseViewProjection * vec4(uv * 2. - 1., 1, 1);
    vec3 d = normalize(q.xyz / q.w - Eye.xyz), c = skyLight(d);
    if (d.y > .02) {
        vec2 p = d.xz / (d.y + .12) * 1.5 + Scene.x * .004;
        float f = 0., a = .5;
        for (int i = 0; i < CLOUDS; i++) { f += a * noise(p); p = p * 2.03 + 7.; a *= .5; }
        float cover = smoothstep(.50, .68, f) * smoothstep(.02, .22, d.y);
        vec3 cloud = mix(vec3(1., .94, .85) * 1.55, vec3(.70, .78, .95), smoothstep(.60, .95, f));
        c = mix(c, cloud * mix(vec3(.13, .09, .17), vec3(1), SunColour.w), cover * .9);
        if (SunColour.w < .5) c += vec3(.8, .9, 1.2) * step(.9975, hash(floor(d.xz / (d.y + .3) * 190.))) * (1. - cover) * d.y;
    }
#ifdef QUICK
    outColour = vec4(developed(c), 0);
#else
    outColour = vec4(c, 1);
    outNormal = vec4(.5);
#endif
}

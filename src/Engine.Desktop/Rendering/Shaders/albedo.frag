// Only what the lighting pass needs: software drivers shade a pixel again for each small triangle that touches its surroundings.
in vec4 paint;
in vec4 form;
#ifdef FADES
in vec3 place;
in float slight;
#endif
layout(location = 0) out vec4 outPaint;     // square root of the albedo; texture layer and gloss
layout(location = 1) out vec4 outForm;      // normal; glow, from 0.5 on for fighters

void main() {
#ifdef FADES
    if (dissolved(slight, distance(Eye.xyz, place), gl_FragCoord.xy)) discard;
#endif
    outPaint = paint;
    outForm = form;
}

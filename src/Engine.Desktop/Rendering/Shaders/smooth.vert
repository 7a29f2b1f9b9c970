// One triangle that covers the whole target.
out vec2 uv;
flat out ivec2 last;                       // the pixel in the top right corner
uniform sampler2D picture;

void main() {
    uv = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.;
    last = textureSize(picture, 0) - 1;
    gl_Position = vec4(uv * 2. - 1., 1, 1);
}

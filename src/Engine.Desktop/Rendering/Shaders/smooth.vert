// One triangle that covers the whole target, with the corners of each pixel.
out vec2 uv;
out vec4 corners;
flat out vec2 pixel;
uniform sampler2D picture;

void main() {
    uv = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.;
    pixel = 1. / vec2(textureSize(picture, 0));
    corners = vec4(uv - pixel * .5, uv + pixel * .5);
    gl_Position = vec4(uv * 2. - 1., 1, 1);
}

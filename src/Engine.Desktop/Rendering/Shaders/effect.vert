layout(location = 0) in vec3 position;
layout(location = 1) in vec3 within;    // place in the quad, shape
layout(location = 2) in vec4 colour;
out vec3 inside;
out vec4 light;
out vec3 place;

void main() {
    inside = within;
    light = colour;
    place = position;
    gl_Position = ViewProjection * vec4(position, 1);
}

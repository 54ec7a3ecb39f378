// How high the ground lies over a level, in metres.

uniform float _Level;

void main() { result = vec4(world.y - _Level); }

// The sea's surface for each corner of a grid laid over it: where it stands in the world, lifted by long waves.
#pragma colors painted
#pragma queue Overlay
#pragma depth off
#pragma cull off
#pragma covers view

uniform vec4 _WSPlaneIntersectionHomogeneous0, _WSPlaneIntersectionHomogeneous1, _WSPlaneIntersectionHomogeneous2, _WSPlaneIntersectionHomogeneous3;
uniform vec4 _Waves; // lowest and highest, from the water's height, which is the third

float swell(vec2 p, vec2 way, float length) { return sin(dot(p, way) * 6.283 / length + time * 7.8 / sqrt(length)); }

void main()
{
    // The middles of the outermost texels stand for the grid's edges.
    vec2 size = gl_FragCoord.xy / uv.xy, place = floor(gl_FragCoord.xy) / (size - 1.0);
    vec4 there = mix(mix(_WSPlaneIntersectionHomogeneous0, _WSPlaneIntersectionHomogeneous1, place.x), mix(_WSPlaneIntersectionHomogeneous2, _WSPlaneIntersectionHomogeneous3, place.x), place.y);
    vec2 p = there.xz / there.w;
    float waves = 0.4 * swell(p, vec2(0.96, 0.28), 61.0) + 0.3 * swell(p, vec2(0.6, 0.8), 37.0) + 0.2 * swell(p, vec2(0.8, -0.6), 23.0) + 0.1 * swell(p, vec2(-0.28, 0.96), 13.0);
    result = vec4(p.x, _Waves.z + mix(_Waves.x, _Waves.y, 0.5 + 0.5 * waves), p.y, 1);
}

// Sand that somebody has raked: in rows, and in rings around a stone.

#ifdef VERTEX

out vec3 place;

void main()
{
    place = corner;
    showAt(toWorld(corner));
#ifndef SHADOW
    normal = normalToWorld(cornerNormal);
    paint = cornerColor;
    paint.rgb = linear(paint.rgb);
    finish = cornerFinish.xyz;
    uv = vec4(0);
#endif
}

#else

in vec3 place;
uniform vec4 _Stone; // where it lies in the world

vec4 raked()
{
    float away = distance(world.xz, _Stone.xz), ring = 0.15;
    float rows = (away < ring ? away : place.z) * 75.0, soft = fwidth(place.z) * 75.0;
    float furrow = 0.5 + 0.5 * cos(6.2832 * rows);
    furrow = mix(furrow, 0.5, clamp(soft * 1.2, 0.0, 1.0)); // from afar it is plain sand
    return vec4(paint.rgb * mix(0.72, 1.12, furrow), paint.a);
}

#define paint raked()
#include Lit
#endif

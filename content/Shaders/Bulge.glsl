// Rubber that swells around something inside it.

#ifdef VERTEX

in vec4 _Color;
in vec4 _ThickPos; // where that something is

const float Swelling = 0.075, Width = 0.17; // metres

void main()
{
    world = toWorld(corner);
    vec3 outwards = normalToWorld(cornerNormal), way = world - _ThickPos.xyz;
    float swelling = Swelling * exp(-dot(way, way) / (Width * Width));
    world += outwards * swelling;
    gl_Position = worldToClip * vec4(world, 1);
#ifndef SHADOW
    normal = normalize(outwards + (way - outwards * dot(way, outwards)) * (2.0 * swelling / (Width * Width)));
    paint = cornerColor * _Color;
    paint.rgb = linear(paint.rgb);
    finish = cornerFinish.xyz;
    uv = vec4(cornerUv.xy, 0, 0);
#endif
}

#else
#include Lit
#endif

// Leaves that bend with the wind, the more the higher they grow. Their object stands on the ground.

#ifdef VERTEX

in vec4 _Color;
in vec4 _WindStrength;  // metres that a leaf gives way, 1 m above the ground
in vec4 _WindDirection;

void main()
{
    world = toWorld(corner);
    float sway = 1.0 + 0.4 * sin(time * 1.7 + world.x * 2.0 + world.z), flutter = 0.25 * sin(time * 7.0 + dot(corner, vec3(31, 17, 23)));
    world += _WindDirection.xyz * (_WindStrength.x * corner.y * (sway + flutter));
    gl_Position = worldToClip * vec4(world, 1);
#ifndef SHADOW
    normal = normalToWorld(cornerNormal);
    paint = cornerColor * _Color;
    paint.rgb = linear(paint.rgb);
    finish = cornerFinish.xyz;
    uv = vec4(cornerUv.xy, 0, 0);
#endif
}

#else
#include Lit
#endif

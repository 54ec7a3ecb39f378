// A bag of net that trails behind what it hangs on, the deeper the more.

#ifdef VERTEX

in vec4 _Color;
in vec4 _MoveVec; // metres a second

void main()
{
    world = toWorld(corner);
    float depth = min(abs(corner.z) * 4.0, 1.0);
    world -= _MoveVec.xyz / (1.0 + 0.25 * length(_MoveVec.xyz)) * (0.07 * depth * depth);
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

// A picture that was taken with PartMask, in the colours that are chosen now.
#pragma queue Transparent
#pragma blend alpha

#ifdef VERTEX

in vec4 _Color;    // of what is red
in vec4 _Color2;   // of what is green; what is blue is the visor, with white eyes
in vec4 _UVOffset; // the picture's part of the texture: size, and corner

void main()
{
    showAt(toWorld(corner));
#ifndef SHADOW
    normal = normalToWorld(cornerNormal);
    paint = vec4(linear(_Color.rgb), 1);
    finish = linear(_Color2.rgb);
    uv = vec4(cornerUv.xy * _UVOffset.xy + _UVOffset.zw, 0, 0);
#endif
}

#else

uniform sampler2D _IconTex;
uniform vec4 _VisorColor; // where it is dark

vec4 dressed()
{
    vec4 picture = texture(_IconTex, uv.xy);
    vec3 light = picture.rgb / max(picture.a, 0.01);
    return vec4(light.r * paint.rgb + light.g * finish + light.b * mix(linear(_VisorColor.rgb), vec3(1), smoothstep(0.2, 0.6, light.b)), 1);
}

#define paint dressed()
#define finish vec3(0.1, 0, 0)
#define main wholeThing
#include Lit
#undef main

void main()
{
    wholeThing();
    result.a = texture(_IconTex, uv.xy).a;
}

#endif

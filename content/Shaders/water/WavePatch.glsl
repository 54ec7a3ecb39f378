// A patch whose corners stand as high as a map of the sea says.

#ifdef VERTEX

in vec4 _Color;
uniform sampler2D _HeightTex, _NormalsTex;
uniform float _MaxHeight;

void main()
{
    standAt(toWorld(vec3(corner.x, texture(_HeightTex, corner.xz).r * _MaxHeight, corner.z)), _Color);
#ifndef SHADOW
    normal = normalToWorld(texture(_NormalsTex, corner.xz).xyz * 2.0 - 1.0);
#endif
}

#else
#include Lit
#endif

// A fish whose coat is one of nine colours; what isn't white keeps its own.

#ifdef VERTEX

in vec4 _MainTex_ST; // the last two say which: column and row, in thirds

void main()
{
    showAt(toWorld(corner));
#ifndef SHADOW
    normal = normalToWorld(cornerNormal);
    paint = cornerColor;
    finish = cornerFinish.xyz;
    uv = vec4(corner.xy, _MainTex_ST.zw);
#endif
}

#else

vec4 coat()
{
    const vec3 colors[9] = vec3[9](vec3(0.969, 0.655, 0.545), vec3(0.788, 0.227, 0.306), vec3(0.949, 0.412, 0.31),
        vec3(1.0, 0.816, 0.31), vec3(0.384, 0.682, 0.294), vec3(0.114, 0.412, 0.588),
        vec3(0.541, 0.388, 0.71), vec3(1.0, 0.98, 0.94), vec3(0.169, 0.204, 0.278));
    ivec2 tile = ivec2(uv.zw * 3.0 + 0.5);
    bool isCoat = min(paint.r, min(paint.g, paint.b)) > 0.94;
    return vec4(linear(isCoat ? colors[clamp(tile.y * 3 + tile.x, 0, 8)] : paint.rgb), paint.a);
}

#define paint coat()
#include Lit
#endif

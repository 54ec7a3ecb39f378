// A soft tube that swells around all that goes through it.

#ifdef VERTEX

in vec4 _Color;
// Where things are; w is 0 for none.
in vec4 _ItemBulge0;
in vec4 _ItemBulge1;
in vec4 _ItemBulge2;
in vec4 _ItemBulge3;

const float Swelling = 0.08, Width = 0.2; // metres

float swellingAt(vec3 place, vec4 item)
{
    vec3 way = place - item.xyz;
    return item.w * Swelling * exp(-dot(way, way) / (Width * Width));
}

void main()
{
    vec3 slack = toWorld(corner);
    float swelling = swellingAt(slack, _ItemBulge0) + swellingAt(slack, _ItemBulge1) + swellingAt(slack, _ItemBulge2) + swellingAt(slack, _ItemBulge3);
    standAt(slack + normalize(normalToWorld(cornerNormal)) * min(swelling, 0.1), _Color);
}

#else
#include Lit
#endif

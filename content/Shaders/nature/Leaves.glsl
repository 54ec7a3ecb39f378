// Clipped leaves all over a thing, whatever its shape. Edges must be smooth, or they gape.

#ifdef VERTEX

in vec4 _Color;
out vec3 place;
flat out vec4 turnX, turnY, turnZ;

void main()
{
    place = corner;
    turnX = placeX;
    turnY = placeY;
    turnZ = placeZ;
    // They stand off the surface a little, here more, there less.
    vec3 p = corner * 70.0;
    showAt(toWorld(corner + cornerNormal * (0.0032 + 0.0016 * sin(p.x + 2.0 * sin(p.y)) * sin(p.z + 1.7 * sin(p.x)))));
#ifndef SHADOW
    normal = normalToWorld(cornerNormal);
    paint = vec4(linear(_Color.rgb), cornerColor.a);
    finish = vec3(0.3, 0, 0.5);
    uv = vec4(0);
#endif
}

#else

in vec3 place;
flat in vec4 turnX, turnY, turnZ;

const float LEAVES = 62.0; // a metre

vec3 three(vec3 cell)
{
    float one = random(cell.xy + vec2(37.0, 17.0) * cell.z);
    return vec3(one, fract(one * 57.31), fract(one * 311.7));
}

vec4 leafPaint;
vec3 leafNormal;

// Each point belongs to the nearest leaf, which has its own green and leans its own way.
void chooseLeaf()
{
    vec3 p = place * LEAVES, cells = floor(p - 0.5), way = vec3(0), chance = vec3(0.5);
    float least = 9.0;
    for (int i = 0; i < 8; i++)
    {
        vec3 cell = cells + vec3(i & 1, (i >> 1) & 1, i >> 2), own = three(cell), to = p - cell - 0.2 - 0.6 * own;
        float distance = dot(to, to);
        if (distance >= least) continue;

        least = distance;
        way = to;
        chance = own;
    }
    // From afar there is only green.
    float near = smoothstep(0.9, 0.25, length(fwidth(p)));
    float shade = mix(0.8, 0.42 + 0.75 * chance.x * chance.x + 0.45 * smoothstep(0.75, 0.1, least), near);
    leafPaint = vec4(paint.rgb * shade * mix(vec3(1), vec3(1.25, 1.05, 0.7), near * 0.6 * chance.y), paint.a);
    vec3 lean = vec3(dot(turnX.xyz, way), dot(turnY.xyz, way), dot(turnZ.xyz, way));
    leafNormal = normalize(normal) + near * 0.8 * lean;
}

#define main litLeaf
#define paint leafPaint
#define normal leafNormal
#include Lit
#undef main
#undef paint
#undef normal

void main()
{
    chooseLeaf();
    litLeaf();
}

#endif

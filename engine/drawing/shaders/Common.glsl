// Every shader starts with this: the frame's values, the vertex stage that most share, and the light of the place.
// Colours are linear while light is added up; film() turns the sum into a painted colour.

#define MOST_LAMPS 8

layout(std140) uniform Frame
{
    mat4 worldToClip;
    mat4 clipToWorld;
    mat4 worldToShadow[2];  // near and far part of the shadow map, each 0 to 1 within the map
    vec3 eye;
    float time;             // game seconds: stands still in a pause
    vec3 toSun;
    float haze;             // how much the air hides per metre
    vec3 sunColor;
    float shadowSpread;     // distance of two shadow samples, as a part of the map's height
    vec3 skyLight;
    float nearTexel;        // metres that one texel of the shadow map covers
    vec3 groundLight;
    float farTexel;
    vec3 horizon;
    float exposure;
    vec3 middleSky;
    float saturation;
    vec3 zenith;
    float contrast;
    vec4 pixels;            // width, height, and one by each
    vec4 lampPlace[MOST_LAMPS]; // w is the reach in metres
    vec4 lampColor[MOST_LAMPS]; // w is the cosine of the cone's edge, -1 for all round
    vec4 lampWay[MOST_LAMPS];
    int lampCount;
    float shadowStrength;   // how dark the sun's shadows are: 0 to 1
};

uniform sampler2DShadow shadowMap;

#ifdef VERTEX
#define PASS out
#else
#define PASS in
#endif

PASS vec3 world;
PASS vec3 normal;
PASS vec4 paint;    // colour (linear, unless the shader works with painted ones); alpha is the baked shade or the opacity
PASS vec3 finish;   // gloss, glow, thin
PASS vec4 uv;

// The power 2.2, near enough and much cheaper where there is no graphics card.
vec3 linear(vec3 painted) { return painted * painted * (0.75 + 0.25 * painted); }

#ifdef VERTEX

in vec3 corner;
in vec3 cornerNormal;
in vec4 cornerColor;
in vec4 cornerFinish;
in vec4 cornerUv;

// The object's place in the world, row by row.
in vec4 placeX, placeY, placeZ;

vec3 toWorld(vec3 point) { return vec3(dot(placeX.xyz, point) + placeX.w, dot(placeY.xyz, point) + placeY.w, dot(placeZ.xyz, point) + placeZ.w); }

vec3 normalToWorld(vec3 n)
{
    // Uneven scales tilt a surface the other way than its points.
    vec3 x = vec3(placeX.x, placeY.x, placeZ.x), y = vec3(placeX.y, placeY.y, placeZ.y), z = vec3(placeX.z, placeY.z, placeZ.z);
    n /= max(vec3(dot(x, x), dot(y, y), dot(z, z)), 1e-12);
    return x * n.x + y * n.y + z * n.z;
}

// This point stands there.
void showAt(vec3 place)
{
    world = place;
    gl_Position = worldToClip * vec4(world, 1);
}

// For things that change their shape alone: this point stands there, and wears its own colour under a tint.
void standAt(vec3 place, vec4 tint)
{
    showAt(place);
#ifndef SHADOW
    normal = normalToWorld(cornerNormal);
    paint = cornerColor * tint;
#ifndef PAINTED
    paint.rgb = linear(paint.rgb);
#endif
    finish = cornerFinish.xyz;
    uv = cornerUv;
#endif
}

#ifdef COVERS_VIEW

// One triangle over the whole view, at the far end of the depth range: uv is 0 to 1 across it, world the way from the eye.
void main()
{
    vec2 place = vec2((gl_VertexID << 1) & 2, gl_VertexID & 2);
    uv = vec4(place, 0, 0);
    place = place * 2.0 - 1.0;
    vec4 near = clipToWorld * vec4(place, -1, 1), far = clipToWorld * vec4(place, 1, 1);
    world = far.xyz * near.w - near.xyz * far.w; // not divided: in a mirror the two lie askew, and their distance isn't the same all over the view
    gl_Position = vec4(place, 0.99999, 1);
}

#endif
#ifndef OWN_VERTEX_STAGE

in vec4 _Color;
in vec4 _MainTex_ST;

void main()
{
    standAt(toWorld(corner), _Color);
#ifndef SHADOW
    uv.xy = cornerUv.xy * _MainTex_ST.xy + _MainTex_ST.zw;
#endif
}

#endif
#else

out vec4 result;

float random(vec2 cell)
{
    int h = int(cell.x) * 7919 + int(cell.y) * 104729;
    h = (h ^ (h >> 7)) * 9176351;
    return float(h >> 9 & 1023) / 1023.0;
}

float noise(vec2 p)
{
    vec2 cell = floor(p), f = fract(p);
    f *= f * (3.0 - 2.0 * f);
    return mix(mix(random(cell), random(cell + vec2(1, 0)), f.x), mix(random(cell + vec2(0, 1)), random(cell + 1.0), f.x), f.y);
}

vec3 sky(vec3 way)
{
    float height = max(way.y, 0.0), sunward = max(dot(way, toSun), 0.0);
    vec3 color = mix(mix(horizon, middleSky, 1.0 - exp(-height * 6.5)), zenith, smoothstep(0.12, 0.95, height));
    float wide = sunward * sunward * sunward, narrow; // powers 6 and 60, by multiplying
    wide *= wide;
    narrow = wide * wide;
    narrow *= narrow * wide;
    narrow *= narrow;
    return color + sunColor * (0.2 * wide + 0.5 * narrow);
}

// Fog on top of the haze: metres where it begins and where it hides everything; none up to an end of 1. The third says how little of it reaches the sky.
uniform vec4 _EnvironmentFogParams;
uniform vec4 _WaterTint;
uniform float _WaterGlobalAlpha;

// How much fog hides of what is so far away.
float fogOver(float distance)
{
    return _EnvironmentFogParams.y > 1.0 ? _WaterGlobalAlpha * smoothstep(_EnvironmentFogParams.x, _EnvironmentFogParams.y, distance) : 0.0;
}

// How much it hides of the sky, less the higher one looks.
float fogOverSky(vec3 way)
{
    return _EnvironmentFogParams.y > 1.0
        ? _WaterGlobalAlpha * (1.0 - _EnvironmentFogParams.z) * clamp(1.15 - max(way.y, 0.0) * _EnvironmentFogParams.y / 40.0, 0.0, 1.0)
        : 0.0;
}

// What is left of a colour after its way through the air.
vec3 throughAir(vec3 color)
{
    vec3 way = world - eye;
    float distance = length(way);
    vec3 air = mix(sky(normalize(vec3(way.x, max(way.y, 0.0) + 0.03 * distance, way.z))), horizon, 0.35);
    color = mix(color, air, 1.0 - exp(-distance * haze));
    return mix(color, horizon * _WaterTint.rgb, fogOver(distance));
}

vec3 film(vec3 light)
{
    light = 1.0 - exp(-light * exposure);
    light = max(mix(vec3(dot(light, vec3(0.3, 0.59, 0.11))), light, saturation), 0.0);
    // The power 1/2.2, again by cheaper means.
    vec3 root = sqrt(mix(light, light * light * (3.0 - 2.0 * light), contrast));
    return root + 0.09 * sqrt(root) * (1.0 - root);
}

#ifdef LEAN
const int SHADOW_SIDE = 2;
const vec2 SHADOW_SHAPE = vec2(1, 1);
#else
const int SHADOW_SIDE = 4;
const vec2 SHADOW_SHAPE = vec2(0.5, 1); // the near and the far half lie side by side
#endif

float shadowSamples(vec3 place)
{
    float sum = 0.0;
    for (int i = 0; i < SHADOW_SIDE * SHADOW_SIDE; i++)
    {
        vec2 step = vec2(i % SHADOW_SIDE, i / SHADOW_SIDE) - 0.5 * float(SHADOW_SIDE - 1);
        sum += texture(shadowMap, place + vec3(step * shadowSpread * SHADOW_SHAPE, 0));
    }
    return 1.0 - shadowStrength * (1.0 - sum / float(SHADOW_SIDE * SHADOW_SIDE));
}

// How much of the sun reaches a point: 0 to 1, soft at the edges. Shadows fade out towards the end of the last map.
float sunAt(vec3 point, vec3 n)
{
    // Away from the surface, or it would throw stripes on itself; further where the sun grazes it.
    float grazing = 1.0 - max(dot(n, toSun), 0.0);
    n *= 2.2 + 5.0 * grazing * grazing * grazing;
    vec3 place = (worldToShadow[0] * vec4(point + n * nearTexel, 1)).xyz;
    vec3 away = abs(place - vec3(0.5 * SHADOW_SHAPE, 0.5)) / vec3(SHADOW_SHAPE, 1);
    float edge = max(max(away.x, away.y), away.z), texel = nearTexel;
#ifndef LEAN
    if (edge < 0.49) return shadowSamples(place - vec3(0, 0, texel * 0.02));

    place = (worldToShadow[1] * vec4(point + n * farTexel, 1)).xyz;
    away = abs(place - vec3(0.75, 0.5, 0.5)) / vec3(SHADOW_SHAPE, 1);
    edge = max(max(away.x, away.y), away.z);
    texel = farTexel;
#endif
    return edge < 0.49 ? mix(shadowSamples(place - vec3(0, 0, texel * 0.02)), 1.0, smoothstep(0.4, 0.48, edge)) : 1.0;
}

// Without a graphics card a loop of fixed length is many times quicker; lamps that aren't there are black.
#ifdef LEAN
#define LAMP_COUNT 2
#else
#define LAMP_COUNT lampCount
#endif

// Light of lanterns, fires and flashes.
vec3 lampsAt(vec3 point, vec3 n)
{
    vec3 sum = vec3(0);
    for (int i = 0; i < LAMP_COUNT; i++)
    {
        vec3 way = lampPlace[i].xyz - point;
        float distance = length(way), edge = lampColor[i].w;
        way /= max(distance, 1e-4);
        float fall = max(1.0 - distance / lampPlace[i].w, 0.0);
        float cone = edge < -0.99 ? 1.0 : smoothstep(edge, mix(edge, 1.0, 0.3), dot(-way, lampWay[i].xyz));
        sum += lampColor[i].rgb * fall * fall * cone * smoothstep(-0.12, 1.05, dot(n, way));
    }
    return sum;
}

#endif

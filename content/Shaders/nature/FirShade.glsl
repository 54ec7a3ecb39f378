// The shade of a fir that stands beyond the reach of shadows, on the slope it grows from. Each object is a square of nine corners that faces as its slope does.
#pragma queue 2500
#pragma blend premultiplied
#pragma depth tested
#pragma cull off

// Of a fir of size 1, in metres: its height, and where its lowest branches are and how far they reach.
const float TOP = 3.1, BRANCHES = 0.8, REACH = 1.05;

#ifdef VERTEX

flat out float tipAway;

void main()
{
    vec3 foot = vec3(placeX.w, placeY.w, placeZ.w), up = vec3(placeX.y, placeY.y, placeZ.y);
    float size = length(up);
    up /= size;
    // Where the shade of its top falls; a low sun would draw it out over the whole hill.
    vec3 along = TOP * (vec3(0, 1, 0) - toSun * up.y / max(dot(up, toSun), 0.7));
    along -= up * dot(up, along);
    tipAway = length(along);
    along /= tipAway;
    uv = vec4(1.8 * sign(corner.x), sign(corner.z) * (corner.z < 0.0 ? 1.6 : tipAway + 0.5), 0, 0); // metres across and along, for a fir of size 1
    vec3 place = foot + size * (cross(up, along) * uv.x + along * uv.y);
    // The land is folded: drawn as if it were nearer, the shade lies on top of it, but hardly on the trunk.
    showAt(mix(place, eye, min((corner.xz == vec2(0) ? 0.4 : 1.3 * size) / distance(place, eye), 0.5)));
    world = place;
}

#else

flat in float tipAway;

void main()
{
    float start = tipAway * BRANCHES / TOP, beyond = uv.y - start;
    float inside = beyond > 0.0 ? REACH * (1.0 - beyond / (tipAway - start)) - abs(uv.x) : REACH - length(vec2(uv.x, beyond));
    float ragged = noise(world.xz * 1.9) - 0.5;
#ifndef LEAN
    ragged += 0.7 * (noise(world.xz * 6.0) - 0.5);
#endif
    inside += 0.4 * ragged;
    float shade = 0.6 * shadowStrength * smoothstep(-0.3, 0.6, inside);
    // Below its branches needles cover the grass.
    float needles = 0.45 * smoothstep(1.4, 0.1, length(uv.xy) - 0.5 * ragged);
    float dark = 1.0 - (1.0 - shade) * (1.0 - needles);
    result = vec4(dark * film(throughAir(skyLight * vec3(0.05, 0.14, 0.06))), dark);
}

#endif

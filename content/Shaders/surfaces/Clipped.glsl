// Solid things of which only the part before a plane is there.

uniform vec4 vCustomClippingPlane; // its normal, and how far along that it lies

#define main wholeThing
#include Lit
#undef main

void main()
{
    if (dot(world, vCustomClippingPlane.xyz) < vCustomClippingPlane.w) discard;

    wholeThing();
}

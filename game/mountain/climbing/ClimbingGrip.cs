using QuillfenVR;

/// <summary>The part of a rock that the hand closes around.</summary>
public class ClimbingGrip : Component, IHoldsOn
{
    public Vector3 Outwards => -Transform.Forward;
}

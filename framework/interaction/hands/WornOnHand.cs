namespace QuillfenVR;

/// <summary>Thins out with the hand that wears it, as a watch.</summary>
public class WornOnHand : ThinsOut
{
    protected override bool IsOutOfPlace => GetAbove<HandSkin>() is { IsThin: true };
}

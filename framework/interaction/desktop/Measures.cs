namespace QuillfenVR.Desktop;

/// <summary>What several moves have to agree on. In metres where nothing else is said.</summary>
internal static class Measures
{
    // The player's body.
    public const float EyeHeight = 1.6f, ChestHeight = 1f, LapHeight = 0.68f, KneeHeight = 0.45f;
    public const float Reach = 0.8f, AlmostInReach = 0.06f, Stretch = 0.1f, DeepLean = 0.2f, MostLean = 0.6f, MostKneeling = 1.3f; // hosts make room for who comes closer
    public const float MostStooping = 1.6f; // to the ground at the lower edge of the picture
    public const float NearestHold = 0.22f, UsualHold = 0.55f;

    // A hand, and what it stops before.
    public const float PalmOverSurface = 0.055f, FingersBeforeSurface = 0.085f, ItemOverSurface = 0.012f, Clearance = 0.025f;
    public const float Arrived = 0.02f, Landed = 0.01f, RightBefore = 0.1f;
    public const float Upright = 3f, AsGoodAsTurned = 25f, ThumbUp = 62f; // degrees
    public const float CalmHand = 0.8f, LoadedHand = 0.55f, LandingHand = 1.6f, StridingHand = 4f; // a second

    /// <summary>What has yet to turn by so many degrees does so in the air, and not among what lies beside it.</summary>
    public static float LiftToTurn(float degrees) => MathF.Max(0f, degrees - AsGoodAsTurned) * 0.002f;

    /// <summary>Seconds for a hand that a click has sent somewhere.</summary>
    public const float MostSecondsOnTheWay = 1.2f;

    // The pointer, in half pictures a second.
    public const float OnTheWay = 1.2f, MovedOnPurpose = 0.3f;
    public const float FarthestSight = 2.5f;
    public const float ThumbWidth = 0.03f; // a metre from who stands upright

    // Things.
    public const float BeforeRoof = 0.3f, BeforePerMetre = 3f; // as far before a low roof, for each metre that the hand is above what is below it
    public const float SmallItem = 0.2f, HighestStep = 0.12f, HighestRoof = 0.35f;
    public const float LargestMeant = 0.5f; // what is larger is pointed at, or not
    public const float Slim = 0.85f; // of a thing that has to fit between others

    /// <summary>The height of a normal: a thing could lie there.</summary>
    public const float MostlyUp = 0.7f;

    public static readonly int Touchable = ~LayerSettings.Mask("Hands", "Head", "HandGrabTrigger", "IgnoreHands", "Water");

    public static readonly int Water = LayerSettings.Mask("Water");

    /// <summary>What is thrown hits hosts, too, through whom hands go.</summary>
    public static readonly int Hosts = LayerSettings.Mask("IgnoreHands"), Hittable = Touchable | Hosts;

    /// <summary>What hands go through.</summary>
    public static readonly int HandleOnly = LayerSettings.Number("HandleOnly") ?? 0;
}

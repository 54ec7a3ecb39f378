namespace QuillfenVR;

/// <summary>Who puts the head into a wall sees nothing there.</summary>
[Order(Frame = 1)] // after hosts have moved: to ask for walls has all that moved put in its place, and once a frame is enough
public class HeadPenetrationEffect_Fade : Component
{
    private const int MostWalls = 8;

    // Metres from the eyes to the wall: where it begins to get dark, and where it is.
    [Authored] private float fadeStartDistance = 0.25f, maxFadeDistance = 0.05f;
    [Authored] private Color fadeColor = Color.Black;

    private static readonly int Walls = ~LayerSettings.Mask("Hands", "Head", "HandGrabTrigger", "AttachPoint", "Water", "Interactable");

    private readonly Collider[] penetrators = new Collider[MostWalls];
    private FadeRequest request;
    private bool isShown;

    private static ScreenFadeVisualController Fader => Rig.ScreenFader.ScreenFadeVisualController;

    protected override void OnCreated() => request = new(fadeColor, 0f, this);

    protected override void OnLateFrame()
    {
        float distance = FindWall(Transform.Position, fadeStartDistance, penetrators);
        Show(Maths.InverseLerp(fadeStartDistance, maxFadeDistance, distance));
    }

    /// <summary>Metres from eyes in the world to the nearest wall: what moves is none. The farthest where there is none so close.</summary>
    internal static float FindWall(Vector3 eyes, float farthest, Collider[] found)
    {
        float distance = farthest;
        int count = Physics.OverlapSphere(eyes, farthest, found, Walls);
        for (int i = 0; i < count; i++)
            if (found[i].Body == null) distance = MathF.Min(distance, Vector3.Distance(found[i].ClosestPoint(eyes), eyes));
        return distance;
    }

    protected override void OnDisabled() => Show(0f);

    private void Show(float amount)
    {
        if (amount > 0f) request.SetAlpha(amount);
        if (amount > 0f == isShown) return;

        isShown = amount > 0f;
        if (isShown) Fader.AddFadeRequest(request);
        else if (QuillfenVRStorage.Instance) Fader.RemoveFadeRequest(request);
    }
}

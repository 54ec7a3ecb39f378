using PSC;
using QuillfenVR.Teleportation;

namespace QuillfenVR;

/// <summary>Darkens the view of a player who is about to leave the play space. Sits beside the <see cref="ScreenFadeVisualController"/>.</summary>
public class PlaySpaceWarningDisplay : Component
{
    // Metres: the warning begins so far inside the edge, and grows to its full strength over the width of the fade.
    private const float MarginAside = 0.2f, MarginAhead = 0.3f, FadeWidth = 0.2f;

    [Authored] private Transform headPositionTransform;
    [Authored] private ScreenFadeVisualController screenFadeVisualController;

    /// <summary>The view never goes quite black.</summary>
    [Authored] private float fadeMultiplier = 0.96f;

    private FadeRequest fadeRequest;
    private bool isFadeRequestActive, hasBeenWithinPlaySpaceAtLeastOnce;

    public event Action<PlaySpaceWarningDisplay> OnPlaySpaceWarningWillAppear;
    public event Action<PlaySpaceWarningDisplay> OnPlaySpaceWarningWillDisappear;

    /// <summary>One request of false switches the warning off.</summary>
    public LensManager<bool> AllowFadeLens { get; } = new(static requests => LensUtils.AllTrue(requests));

    protected override void OnCreated() => fadeRequest = new FadeRequest(Color.Black, 0f, this);

    protected override void OnEnabled()
    {
        if (isFadeRequestActive) Add();
    }

    protected override void OnDisabled()
    {
        if (isFadeRequestActive) Remove();
    }

    protected override void OnFrame()
    {
        if (!TeleportManager.Instance || TeleportManager.Instance.CurrentZone == null || Room.DefaultLayoutToLoad == null) return;

        float strength = Maths.Clamp01(GetExcess(headPositionTransform.Position - TeleportManager.Instance.CurrentZone.Position) / FadeWidth);
        // Who begins outside has to find the way in first.
        hasBeenWithinPlaySpaceAtLeastOnce |= strength == 0f;
        if (!hasBeenWithinPlaySpaceAtLeastOnce) return;

        Show(AllowFadeLens ? strength * fadeMultiplier : 0f);
    }

    /// <summary>Metres beyond the safe area, which lies along the axes of the world.</summary>
    private static float GetExcess(Vector3 head)
    {
        var area = Room.DefaultLayoutToLoad.SizeInMeters;
        float aside = MathF.Abs(head.x) - ((area.x * 0.5f) - MarginAside);
        float ahead = MathF.Abs(head.z) - ((area.y * 0.5f) - (head.z >= 0f ? MarginAhead : MarginAside));
        return new Vector2(MathF.Max(aside, 0f), MathF.Max(ahead, 0f)).Length;
    }

    private void Show(float alpha)
    {
        if (alpha > 0f) fadeRequest.SetAlpha(alpha);
        if (alpha > 0f == isFadeRequestActive) return;

        isFadeRequestActive = alpha > 0f;
        if (isFadeRequestActive) Add();
        else
        {
            Remove();
            fadeRequest.SetAlpha(0f);
        }
    }

    private void Add()
    {
        screenFadeVisualController.AddFadeRequest(fadeRequest);
        OnPlaySpaceWarningWillAppear?.Invoke(this);
    }

    private void Remove()
    {
        screenFadeVisualController.RemoveFadeRequest(fadeRequest);
        OnPlaySpaceWarningWillDisappear?.Invoke(this);
    }
}

/// <summary>Finds the room layout for a play area. Sizes are in metres.</summary>
public static class PlaySpaceSizeUtilities
{
    /// <summary>The narrowest; among equals the shallower one.</summary>
    public static LayoutConfiguration GetSmallestLayoutBasedonSmallestXSize(IReadOnlyList<LayoutConfiguration> layouts) =>
        layouts?.MinBy(static l => (l.SizeInMeters.x, l.SizeInMeters.y));

    /// <summary>The widest that fits; among equals the deeper one. Null when none does.</summary>
    public static LayoutConfiguration GetLargestLayoutBasedOnLargestXSize(IReadOnlyList<LayoutConfiguration> layouts, float xSize, float ySize) =>
        layouts?.Where(l => l.SizeInMeters.x <= xSize && l.SizeInMeters.y <= ySize).MaxBy(static l => (l.SizeInMeters.x, l.SizeInMeters.y));
}

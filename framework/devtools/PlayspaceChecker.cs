/*
 * Switches hands off and on as they cross the edge of a rectangle on the floor around the current
 * teleport zone. Enabling starts a delayed set-up that fixes the centre, the half size and three
 * arrays that share one index per hand; until then the hand list is empty and the frame step does
 * nothing. After that, each frame compares a hand's place with its last known state and acts only
 * on a change. Teleports move the centre, and disabling lets shut-out hands back in.
 */
using System.Collections;
using PSC;
using QuillfenVR;
using QuillfenVR.Teleportation;

namespace QuillfenVRTools;

/// <summary>Shows what it is like to have little room: a hand that leaves the play area can do nothing until it is back.</summary>
public class PlayspaceChecker : Component
{
    private const float SecondsUntilReady = 1f;

    [Authored] private bool overrideRealPlayspace, disableHandDisabling, disableHandHighlighting;

    /// <summary>Metres.</summary>
    [Authored] private float playspaceWidthInspector, playspaceDepthInspector;
    [Authored] private Material handOutOfBoundsMat;

    private InteractionHandController[] hands = [];
    private HighlightController[] handHighlightControllers = [];
    private bool[] handWasActiveLastFrame = [];
    private Vector2 halfSize;
    private Vector3 playspaceCenterGlobal;

    public bool OverrideRealPlayspace => overrideRealPlayspace;
    public bool DisableHandDisabling => disableHandDisabling;
    public bool DisableHandHighlighting => disableHandHighlighting;
    public float PlayspaceWidthInspector => playspaceWidthInspector;
    public float PlayspaceDepthInspector => playspaceDepthInspector;
    public Material HandOutOfBoundsMat => handOutOfBoundsMat;

    public void SetOverrideRealPlayspace(bool value) => overrideRealPlayspace = value;
    /// <summary>
    /// Width and depth are read once, in SetUp, so a value set later waits until the component is
    /// enabled again.
    /// </summary>
    public void SetPlayspaceWidthInspector(float metres) => playspaceWidthInspector = metres;
    public void SetPlayspaceDepthInspector(float metres) => playspaceDepthInspector = metres;
    public void SetOutOfBoundsMaterial(Material material) => handOutOfBoundsMat = material;
    public void SetDisableHandDisabling(bool value) => disableHandDisabling = value;
    public void SetDisableHandHighlighting(bool value) => disableHandHighlighting = value;

    protected override void OnEnabled()
    {
        TeleportManager.Instance.OnTeleport += Teleport;
        Start(SetUp());
    }

    protected override void OnDisabled()
    {
        TeleportManager.Instance?.OnTeleport -= Teleport;
        // Has to come before the list is emptied, since LetIn finds hand and highlight by index.
        // Without it, a hand that was shut out would stay switched off.
        for (int i = 0; i < hands.Length; i++)
            if (hands[i] && !handWasActiveLastFrame[i]) LetIn(i);
        hands = [];
    }

    private IEnumerator SetUp()
    {
        yield return Wait.Seconds(SecondsUntilReady);

        playspaceCenterGlobal = TeleportManager.Instance.CurrentZone.Position;
        halfSize = overrideRealPlayspace || Room.DefaultLayoutToLoad == null
            ? new Vector2(playspaceWidthInspector, playspaceDepthInspector) * 0.5f
            : Room.DefaultLayoutToLoad.SizeInMeters * 0.5f;
        hands = [.. Rig.Hands.Select(static h => h.InteractionHandController)];
        handHighlightControllers = new HighlightController[hands.Length];
        handWasActiveLastFrame = new bool[hands.Length];
    }

    private void Teleport(TeleportZone to, TeleportZone from) => playspaceCenterGlobal = to.Position;

    protected override void OnFrame()
    {
        for (int i = 0; i < hands.Length; i++)
        {
            var away = hands[i].Transform.Position - playspaceCenterGlobal;
            // Height is ignored and the edge itself counts as inside. halfSize.y holds the depth,
            // so it is compared with z: an area of 2 by 3 metres gives limits of 1 in x and 1.5 in
            // z, along the world's axes.
            bool isInside = MathF.Abs(away.x) <= halfSize.x && MathF.Abs(away.z) <= halfSize.y;
            if (disableHandDisabling || isInside == handWasActiveLastFrame[i]) continue;

            handWasActiveLastFrame[i] = isInside;
            if (isInside) LetIn(i);
            else ShutOut(i);
        }
    }

    private void ShutOut(int hand)
    {
        hands[hand].DeactivateHandInteractions(hideVisual: true);
        // Searches inactive objects too, since the visual has just been told to hide. If no
        // highlight is made the entry stays null, which LetIn takes as nothing to hide.
        if (disableHandHighlighting || hands[hand].GetBelow<HighlightModel>(includeInactive: true) is not { } model) return;

        handHighlightControllers[hand] = HighlightManager.Instance.ShowBoundHighlight(model, handOutOfBoundsMat);
        Log.Info($"{hands[hand].Name} was deactivated!", this);
    }

    private void LetIn(int hand)
    {
        hands[hand].ReactivateHandInteractions(showVisual: true);
        if (handHighlightControllers[hand] is not { } highlight) return;

        HighlightManager.Instance.HideHighlight(highlight);
        handHighlightControllers[hand] = null;
        Log.Info($"{hands[hand].Name} was activated!", this);
    }
}

using QuillfenVR.Teleportation;

namespace QuillfenVR.Audio;

/// <summary>Shows what is said as cards before the player's eyes: at the speaker while the player looks there, otherwise at the edge of the view.</summary>
public partial class CaptionHUDController : Component
{
    /// <summary>A card in use, and where it is. Angles are degrees of the view.</summary>
    private class SpeechBoxEntry(CaptionBoxController speechBox)
    {
        public readonly CaptionBoxController SpeechBox = speechBox;
        public float HorizontalOccupiedAngle, VerticalOccupiedAngle;
        public bool IsAnchorInView;

        /// <summary>On which side of the speaker's face it floats, as it would hide it; 0 where it doesn't.</summary>
        public float SideOfFace;

        /// <summary>0 floats in the view, 1 stays with the speaker.</summary>
        public float Anchoredness;
        public Vector2 FinalCastEulers;

        /// <summary>How far it has gone aside for what is at hand, for which caption, and how the eyes looked then.</summary>
        public Vector2 Aside;
        public Caption PlacedFor;
        public Quaternion PlacedSeen;
    }

    [Authored] private int maxSpeechBoxes = 2;
    [Authored] private CaptionBoxController speechBoxPrefab;

    /// <summary>Metres at which a speaker begins to be too far away to be read, and is.</summary>
    [Authored] private float baseFadeStartDist = 4f, baseFadeEndDist = 20f;

    /// <summary>Metres within which somebody talks with the player: meanwhile only what is said there is written.</summary>
    private const float InTalk = 3f;

    private readonly List<CaptionBoxController> availableSpeechBoxes = [];
    private readonly List<SpeechBoxEntry> deployedSpeechBoxEntries = [];
    private Comparison<SpeechBoxEntry> byPriority;
    private MasterHMDAndInputController rig;
    private Transform eyeTransform;
    private bool isReflectingSpeechCaptions;

    protected override void OnCreated()
    {
        byPriority = (a, b) => GetSpeechBoxEntryPriority(b).CompareTo(GetSpeechBoxEntryPriority(a));
        rig = Rig;
        eyeTransform = rig.CameraTransform;
        for (int i = 0; i < maxSpeechBoxes; i++)
        {
            var box = SpawnBox(speechBoxPrefab);
            box.SceneObject.SetActive(false);
            availableSpeechBoxes.Add(box);
        }
        CaptionManager.Instance.OnCaptionAdded += CaptionAdded;
        CaptionManager.Instance.OnCaptionRemoved += CaptionRemoved;
    }

    protected override void OnEnabled()
    {
        ReflectSpeechCaptions(instant: true);
        TeleportManager.Instance?.OnTeleport += Teleported;
    }

    protected override void OnDisabled()
    {
        for (int i = deployedSpeechBoxEntries.Count - 1; i >= 0; i--) DismissSpeechBox(deployedSpeechBoxEntries[i]);
        TeleportManager.Instance?.OnTeleport -= Teleported;
    }

    protected override void OnDestroyed()
    {
        CaptionManager.Instance?.OnCaptionAdded -= CaptionAdded;
        CaptionManager.Instance?.OnCaptionRemoved -= CaptionRemoved;
    }

    protected override void OnLateFrame()
    {
        UpdateEyeFollow();
        UpdateDeployedSpeechBoxes();
    }

    /// <summary>The card that lies over a part of the view, as the player sees it, or what cards themselves make way for at the moment;
    /// 0 to 1 is the whole view.</summary>
    /// <returns>An empty one for none.</returns>
    public Rect FindCardOver(Rect part)
    {
        if (FindKeptClearOver(part) is { height: > 0f } other) return other;

        foreach (var entry in deployedSpeechBoxEntries)
        {
            var box = entry.SpeechBox;
            var middle = box.Transform.Position;
            var card = Seen(middle, box.Transform.ToWorldPoint(new(box.Width * 0.5f, 0f, 0f)) - middle, box.Transform.ToWorldPoint(new(0f, box.Height * 0.5f, 0f)) - middle);
            if (card.Overlaps(part)) return card;
        }
        return default;
    }

    /// <summary>A new memory, say, the watch's number or the onlookers' picture: all else that is written before the eyes makes way for them.</summary>
    public IEnumerable<Rect> FindCardsBeforeEyes() =>
        CaptionManager.Instance.KeptClear.Where(t => t.IsBeforeEyes && IsAhead(t)).Select(Seen);

    private Rect FindKeptClearOver(Rect part)
    {
        foreach (var thing in CaptionManager.Instance.KeptClear)
            if ((thing.IsBeforeEyes || thing.IsFace) && IsAhead(thing) && Seen(thing) is var seen && seen.Overlaps(part)) return seen;
        return default;
    }

    private bool IsAhead(IKeptClear thing) => Vector3.Dot(thing.Middle - eyeTransform.Position, eyeTransform.Forward) > 0f;

    private Rect Seen(IKeptClear thing) => Seen(thing.Middle, eyeTransform.Right * thing.HalfSize.x, eyeTransform.Up * thing.HalfSize.y);

    private Rect Seen(Vector3 middle, Vector3 toSide, Vector3 toTop)
    {
        var (min, max) = (Vector2.One * float.PositiveInfinity, Vector2.One * float.NegativeInfinity);
        for (int corner = 0; corner < 4; corner++)
        {
            var seen = (Vector2)rig.HMDCamera.WorldToViewport(middle + (toSide * (((corner & 1) * 2f) - 1f)) + (toTop * ((corner & 2) - 1f)));
            (min, max) = (Vector2.Min(min, seen), Vector2.Max(max, seen));
        }
        return Rect.FromMinMax(min, max);
    }

    /// <summary>Gives each speaker who can be heard a card with their latest caption, as long as there are cards.</summary>
    private void ReflectSpeechCaptions(bool instant)
    {
        isReflectingSpeechCaptions = true;
        var wanted = CaptionManager.Instance.GetActiveCaptionsByType(CaptionType.Speech).ToList();
        EnsureOneCaptionPerSpeaker(wanted);
        if (wanted.Exists(IsInTalk)) wanted.RemoveAll(c => !IsInTalk(c));
        for (int i = deployedSpeechBoxEntries.Count - 1; i >= 0; i--)
            if (!wanted.Remove(deployedSpeechBoxEntries[i].SpeechBox.Caption)) deployedSpeechBoxEntries[i].SpeechBox.Close(instant);
        foreach (var caption in wanted)
        {
            if (deployedSpeechBoxEntries.Count >= maxSpeechBoxes) break; // the others wait for a card that closes
            if (GetPerceivedCaptionLoudness(caption) <= 0f) continue;

            // Who goes on speaking keeps their card.
            var entry = GetSpeechBoxOfSpeaker(caption.Speaker) ?? DeploySpeechBox(caption);
            if (entry is not null) Show(caption, entry, instant);
        }
        if (!Enabled && deployedSpeechBoxEntries.Count > 0) UpdateEyeFollow();
        UpdateDeployedSpeechBoxes();
        isReflectingSpeechCaptions = false;
        Enabled = deployedSpeechBoxEntries.Count > 0; // nothing to do while nobody speaks
    }

    private bool IsInTalk(Caption caption) => Vector3.Distance(eyeTransform.Position, caption.GetSourcePosition()) < InTalk;

    private void Show(Caption caption, SpeechBoxEntry entry, bool instant)
    {
        var box = entry.SpeechBox;
        box.SetCaption(caption);
        entry.HorizontalOccupiedAngle = OccupiedAngle(box.Width);
        entry.VerticalOccupiedAngle = OccupiedAngle(box.Height);
        box.Open(instant);
        UpdateDeployedSpeechBox(entry, instant: true);

        float OccupiedAngle(float size) => 2f * MathF.Atan(scaleMultiplier * captionBoxBaseScale * size / 2f / captionBoxMinDepth) * Maths.ToDegrees;
    }

    private static void EnsureOneCaptionPerSpeaker(List<Caption> captions)
    {
        var speakers = new HashSet<object>(ReferenceEqualityComparer.Instance);
        for (int i = captions.Count - 1; i >= 0; i--)
            if (captions[i].Speaker is { } speaker && !speakers.Add(speaker)) captions.RemoveAt(i);
    }

    private SpeechBoxEntry GetSpeechBoxOfSpeaker(object speaker) =>
        speaker is null ? null : deployedSpeechBoxEntries.Find(e => ReferenceEquals(e.SpeechBox.Caption?.Speaker, speaker));

    // ---- cards ----

    /// <summary>None when all are in use.</summary>
    private SpeechBoxEntry DeploySpeechBox(Caption caption)
    {
        CaptionBoxController box;
        if (caption.CustomCaptionBoxPrefab != null) box = SpawnBox(caption.CustomCaptionBoxPrefab);
        else
        {
            if (availableSpeechBoxes.Count == 0) return null;

            box = availableSpeechBoxes[0];
            availableSpeechBoxes.RemoveAt(0);
        }
        deployedSpeechBoxEntries.Add(new SpeechBoxEntry(box));
        box.SceneObject.SetActive(true);
        return deployedSpeechBoxEntries[^1];
    }

    private CaptionBoxController SpawnBox(CaptionBoxController template)
    {
        var box = SpawnUtils.SpawnFromTemplate(template, Transform.Position, Transform.Rotation, Transform);
        box.OnFullyClosed += BoxFullyClosed;
        return box;
    }

    private void DismissSpeechBox(SpeechBoxEntry entry)
    {
        var box = entry.SpeechBox;
        bool isPooled = box.Caption?.CustomCaptionBoxPrefab == null;
        box.SetCaption(null);
        deployedSpeechBoxEntries.Remove(entry);
        if (isPooled)
        {
            box.SceneObject.SetActive(false);
            availableSpeechBoxes.Add(box);
        }
        else
        {
            box.OnFullyClosed -= BoxFullyClosed;
            Destroy(box.SceneObject);
        }
    }

    // ---- what happens ----
    private void CaptionAdded(Caption caption)
    {
        ReflectSpeechCaptions(instant: false);
        if (deployedSpeechBoxEntries is [{ SpeechBox: var first }, ..] && first.Caption == caption) first.SetFocused(true, instant: true);
    }

    private void CaptionRemoved(Caption caption) => ReflectSpeechCaptions(instant: false);
    private void Teleported(TeleportZone to, TeleportZone from) => ReflectSpeechCaptions(instant: true);

    private void BoxFullyClosed(CaptionBoxController box)
    {
        if (deployedSpeechBoxEntries.Find(e => e.SpeechBox == box) is { } entry) DismissSpeechBox(entry);
        if (!isReflectingSpeechCaptions) ReflectSpeechCaptions(instant: false);
    }
}

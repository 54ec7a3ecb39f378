using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A bass as tall as its player. A hand pulls its string, and lets go: where along the string says which note.</summary>
public class UprightBassController : Component
{
    /// <summary>Around the string, with x along it.</summary>
    [Authored] private BoxCollider stringCollider;

    /// <summary>Shows where a hand would take hold. Its parent's y runs along the string.</summary>
    [Authored] private Transform stringRep;
    [Authored] private SceneObject looseString;

    /// <summary>While it is pulled: from the hand to each end.</summary>
    [Authored] private Transform[] taughtStringParts = [], stringEndpoints = [];
    [Authored] private ColorPalette colorPalette;
    [Authored] private int colorStartOffset = 2;

    /// <summary>One for each note, along the string.</summary>
    [Authored] private MeshRenderer[] noteIndicators = [];
    [Authored] private MusicInstrumentData audioToUse;

    /// <summary>Metres until it slips out of the hand.</summary>
    [Authored] private float maxStringGrabDistance = 0.5f;
    [Authored] private float timeToMoveStringBack = 0.02f;
    [Authored] private Curve moveStringCurve = CommonCurves.Linear;

    private HandController handInside;
    private Routine pull;

    protected override void OnStarted()
    {
        for (int i = 0; i < noteIndicators.Length; i++) noteIndicators[i].Tint = colorPalette.Colors[colorStartOffset + i];
    }

    protected override void OnEnabled()
    {
        stringRep.SceneObject.SetActive(false);
        ShowTaut(false);
    }

    private void ShowTaut(bool isTaut)
    {
        looseString.SetActive(!isTaut);
        foreach (var part in taughtStringParts) part.SceneObject.SetActive(isTaut);
    }

    protected override void OnFrame()
    {
        if (pull is { IsRunning: true }) return;

        if (handInside == null || !IsInside(handInside)) handInside = FindHand();
        stringRep.SceneObject.SetActive(handInside != null);
        if (handInside == null) return;

        stringRep.LocalPosition = Vector3.Up * stringRep.Parent.ToLocalPoint(PlaceOf(handInside)).y;
        if (handInside.InteractionHandController.IsGrabInputButtonDown()) pull = Start(Pull(handInside));
    }

    private static Vector3 PlaceOf(HandController hand) => hand.InteractionHandController.GetGrabPointPos();

    private HandController FindHand()
    {
        foreach (var hand in Rig.Hands)
            if (hand.InteractionHandController.CurrGrabbedItem == null && IsInside(hand)) return hand;
        return null;
    }

    private bool IsInside(HandController hand)
    {
        var (x, y, z) = stringCollider.Transform.ToLocalPoint(PlaceOf(hand)) - stringCollider.Center;
        var half = stringCollider.Size * 0.5f;
        return MathF.Abs(x) < half.x && MathF.Abs(y) < half.y && MathF.Abs(z) < half.z;
    }

    private IEnumerator Pull(HandController hand)
    {
        ShowTaut(true);
        try
        {
            var grabbedAt = PlaceOf(hand);
            var offset = stringRep.Position - grabbedAt;
            do
            {
                stringRep.Position = PlaceOf(hand) + offset;
                LayTautParts();
                yield return null;
            }
            while (Vector3.Distance(PlaceOf(hand), grabbedAt) < maxStringGrabDistance && hand.InteractionHandController.IsGrabInputButton());

            var pulled = stringRep.Position;
            float along = stringCollider.Transform.ToLocalPoint(pulled).x;
            Pluck(along / stringCollider.Size.x * 2f);
            var rest = stringCollider.Transform.ToWorldPoint(new(along, 0f, 0f));
            yield return Wait.Over(timeToMoveStringBack, way =>
            {
                stringRep.Position = Vector3.Lerp(pulled, rest, moveStringCurve.Evaluate(way));
                LayTautParts();
            });
        }
        finally
        {
            handInside = null;
            ShowTaut(false);
        }
    }

    /// <param name="along">From -1 at one end of the notes to 1 at the other.</param>
    private void Pluck(float along)
    {
        int note = Math.Clamp((int)MathF.Floor((along + 1f) * 0.5f * noteIndicators.Length), 0, Math.Min(noteIndicators.Length, audioToUse.Notes.Length) - 1);
        AudioManager.Instance.Play(audioToUse.Notes[note], stringRep.Position);
        Get<LiveMusic>().PlayNote();
    }

    /// <summary>A part is two metres long at a scale of 1.</summary>
    private void LayTautParts()
    {
        for (int i = 0; i < taughtStringParts.Length; i++)
        {
            var (part, end) = (taughtStringParts[i], stringEndpoints[i].Position);
            var way = stringRep.Position - end;
            part.Position = end + (way * 0.5f);
            part.Rotation = Quaternion.FromTo(Vector3.Up, way);
            part.LocalScale = new(part.LocalScale.x, way.Length / (2f * Transform.WorldScale.x), part.LocalScale.z);
        }
    }
}

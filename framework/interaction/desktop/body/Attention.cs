using QuillfenVR.Audio;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>What the player is busy with stays in view: captions keep beside it, and what is written there shows through the hand.</summary>
internal sealed class Attention(DesktopPlayer player) : IKeptClear
{
    private const float AtRest = 0.3f; // seconds: cards don't flee before a pointer on its way
    private const float Around = 0.08f; // for each metre of the line of sight
    private const float HalfHand = 0.055f, StillBefore = 0.03f, ToKnuckles = 0.05f; // metres

    private bool isBusy;
    private float notedAt = float.NegativeInfinity;
    private Vector3 spot; // in the world, on the line of sight
    private Component thing;
    private Text[] words = []; // on the thing

    Vector3 IKeptClear.Middle => spot;
    Vector2 IKeptClear.HalfSize => Vector2.One * Around;
    float IKeptClear.FarthestReader => isBusy && IsPointing ? 2f : 0f;

    /// <summary>Not while both hands are busy, or a headset leads them.</summary>
    private bool IsPointing => Time.RealNow < notedAt + AtRest;

    public void Note(DesktopHand hand, in Aim aim)
    {
        notedAt = Time.RealNow;
        NoteSpot(hand);
        NoteWords(IsWorking(hand) ? hand.Held.WorldItem : hand.Held == null && aim.Touches ? aim.Hit.Collider.GetAbove<WorldItem>() ?? (Component)aim.Hit.Collider : null);
    }

    private static bool IsWorking(DesktopHand hand) => hand.Held != null && IsTethered(hand.Held);

    private void NoteSpot(DesktopHand hand)
    {
        if (!player.View.IsAtRest) return;

        isBusy = hand.Held != null || hand.Guide.Wanted != null || hand.Guide.Presses;
        spot = player.LineOfSight.At(1f);
    }

    private void NoteWords(Component lookedAt)
    {
        if (ReferenceEquals(lookedAt, thing)) return;

        thing = lookedAt;
        words = thing ? thing.AllBelow<Text>() : [];
    }

    /// <summary>The hand lies before something written on what it is busy with.</summary>
    public bool HidesWords(DesktopHand hand)
    {
        if (!IsPointing || hand != player.Hand) return false;

        var eye = player.Camera.Transform.Position;
        var toHand = player.Origin.ToWorldPoint(hand.Position + (hand.Rotation * Vector3.Forward * ToKnuckles)) - eye;
        float width = HalfHand + (hand.IsSheer ? StillBefore : 0f);
        foreach (var text in words)
        {
            if (!text || !text.IsActive) continue;

            // Where the hand is seen, as far away as the words are.
            float farther = Vector3.Distance(eye, text.Bounds.center) / toHand.Length;
            if (farther > 1f && text.Bounds.DistanceSquared(eye + (toHand * farther)) < width * width * farther * farther) return true;
        }
        return false;
    }
}

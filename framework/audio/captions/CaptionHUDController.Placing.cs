using QuillfenVR.Teleportation;

namespace QuillfenVR.Audio;

/// <summary>How far from the eyes a card floats.</summary>
public enum CaptionBoxDepthMode
{
    UseMinimumDepth,
    UseAnchorDistance,

    /// <summary>As far as the speaker when the player looks there, nearer the more they look away.</summary>
    GazeInterpolate,
    GazeThreshold,
}

// Where the cards are. The display follows the eyes, a little late, and the cards move within it.
public partial class CaptionHUDController
{
    private const float AllTheWayDown = 90f; // degrees
    private const float WhollyOverThings = 300f, WhollyOverWhatIsUsed = 1200f; // as bad as a way of so many degrees
    private const float Rim = 8f; // degrees of view where cards only go to make way
    private const float Margin = 3f; // degrees of a narrow view that stay free
    private const float MostAside = 80f; // degrees

    // How fast things catch up, in parts of the way a second.
    [Authored] private float eyeFollowSnappiness = 15f;
    [Authored] private float captionBoxDepthSnappiness = 15f;
    [Authored] private float captionBoxSlideSnappiness = 15f;
    [Authored] private float scaleLerpingMultiplierIfEnabled = 3f;

    [Authored] private bool stayLevelWithWorld;

    /// <summary>Degrees within which a whole card stays.</summary>
    [Authored] private float horizontalFieldOfView = 45f, verticalFieldOfView = 45f;

    /// <summary>A card goes to a speaker within the inner cone, and leaves one outside the outer cone. Degrees.</summary>
    [Authored] private float innerViewConeAngle = 40f, outerViewConeAngle = 60f;

    /// <summary>So far from its middle a speaker's face reaches, in metres.</summary>
    [Authored] private float radiusOfFace = 0.2f;
    [Authored] private float captionBoxMinDepth = 0.3f;
    [Authored] private CaptionBoxDepthMode captionBoxDepthMode;
    [Authored] private float captionBoxBaseScale = 0.75f;
    [Authored] private float unfocusedCaptionBoxScalar = 0.75f;
    [Authored] private float unfocusedCaptionBoxShoveFactor = 1f;
    [Authored] private float captionBoxAnchoringDuration = 0.1f;
    [Authored] private float scaleMultiplier = 1f;

    /// <summary>In a narrow window less is seen than the display could fill.</summary>
    private float WidthOfView =>
        MathF.Min(horizontalFieldOfView, (2f * MathF.Atan(MathF.Tan(rig.HMDCamera.FieldOfView * 0.5f * Maths.ToRadians) * rig.HMDCamera.Aspect) * Maths.ToDegrees) - Rim - Margin);

    /// <summary>As far up and down as a card goes to make way.</summary>
    private float HeightOfView => MathF.Min(verticalFieldOfView + Rim, rig.HMDCamera.FieldOfView - Margin);

    /// <summary>Keeps a whole card in view. Towards the sides, the upper and lower edges of the picture come nearer to its middle.</summary>
    private Vector2 InView(SpeechBoxEntry entry, Vector2 eulers)
    {
        float aside = Within(eulers.y, WidthOfView + Rim - entry.HorizontalOccupiedAngle);
        float outerEnd = MathF.Min(MathF.Abs(aside) + (entry.HorizontalOccupiedAngle / 2f), MostAside) * Maths.ToRadians;
        float height = 2f * MathF.Atan(MathF.Tan(HeightOfView * 0.5f * Maths.ToRadians) * MathF.Cos(outerEnd)) * Maths.ToDegrees;
        return new(Within(eulers.x, height - entry.VerticalOccupiedAngle), aside);
    }

    private void UpdateEyeFollow()
    {
        float left = MathF.Max(0f, 1f - (eyeFollowSnappiness * CaptionBoxController.GetDeltaTime()));
        var behind = AngleUtils.NormalizedAngles((eyeTransform.Rotation.Inverse * Transform.Rotation).EulerAngles);
        Transform.SetPose(eyeTransform.Position, eyeTransform.Rotation * Quaternion.Euler(behind * left));
        if (stayLevelWithWorld) Level(Transform);
    }

    private void UpdateDeployedSpeechBoxes()
    {
        deployedSpeechBoxEntries.Sort(byPriority);
        for (int i = 0; i < deployedSpeechBoxEntries.Count; i++)
        {
            deployedSpeechBoxEntries[i].SpeechBox.SetFocused(i == 0, instant: false);
            UpdateDeployedSpeechBox(deployedSpeechBoxEntries[i], instant: false);
            deployedSpeechBoxEntries[i].SpeechBox.SetCovered(IsUnderOneBefore(i));
        }
    }

    /// <summary>Between all that is kept clear there may be room for one card only.</summary>
    private bool IsUnderOneBefore(int index)
    {
        const float least = 2f; // degrees; side by side, their rims may touch
        var entry = deployedSpeechBoxEntries[index];
        for (int i = 0; i < index; i++)
        {
            var other = deployedSpeechBoxEntries[i];
            var apart = entry.FinalCastEulers - other.FinalCastEulers;
            float height = (other.VerticalOccupiedAngle + (unfocusedCaptionBoxScalar * entry.VerticalOccupiedAngle)) / 2f;
            float width = (other.HorizontalOccupiedAngle + (unfocusedCaptionBoxScalar * entry.HorizontalOccupiedAngle)) / 2f;
            if (MathF.Abs(apart.x) < height - least && MathF.Abs(apart.y) < width - least) return true;
        }
        return false;
    }

    private void UpdateDeployedSpeechBox(SpeechBoxEntry entry, bool instant)
    {
        var box = entry.SpeechBox;
        var caption = box.Caption;
        Vector3 source = caption.GetSourcePosition(), anchor = caption.GetAnchorPosition(), toAnchor = anchor - eyeTransform.Position;
        float offAxis = Vector3.Angle(eyeTransform.Forward, toAnchor), seconds = CaptionBoxController.GetDeltaTime();

        bool isAmongNames = TeleportManager.Instance.IsPressingTeleportButton, isOutOfTheWay = isAmongNames || IsPainting;
        entry.IsAnchorInView = !isOutOfTheWay && offAxis < (entry.IsAnchorInView ? outerViewConeAngle : innerViewConeAngle) / 2f;
        float anchored = entry.IsAnchorInView ? 1f : 0f;
        entry.Anchoredness = instant ? anchored : Maths.MoveTowards(entry.Anchoredness, anchored, seconds / captionBoxAnchoringDuration);

        // Floating in the view.
        var direction = DirectionInView(toAnchor);
        if (!entry.IsAnchorInView)
        {
            direction.x = Within(isOutOfTheWay ? AllTheWayDown : direction.x, (isOutOfTheWay ? HeightOfView : verticalFieldOfView) - entry.VerticalOccupiedAngle);
            direction.y = isAmongNames ? 0f : Within(BesideFace(entry, direction, source - eyeTransform.Position), WidthOfView - entry.HorizontalOccupiedAngle);
            if (!isAmongNames) direction = BesideWhatIsAtHand(entry, direction);
        }
        var ray = Quaternion.Euler(BesideWhatIsKeptClear(entry, GetShovedSpeechBoxEulers(entry, direction))) * Vector3.Forward;
        var floating = ray / (ray.z == 0f ? 1f : ray.z) * Depth(toAnchor.Length, offAxis, entry.IsAnchorInView);
        if (!instant)
        {
            var from = box.Transform.LocalPosition;
            float slide = Maths.Clamp01(seconds * captionBoxSlideSnappiness);
            floating = new(Maths.Lerp(from.x, floating.x, slide), Maths.Lerp(from.y, floating.y, slide), Maths.Lerp(from.z, floating.z, seconds * captionBoxDepthSnappiness));
        }

        // With the speaker: beside the anchor, not over it.
        if (entry.Anchoredness > 0f && anchor.y != source.y) anchor.y += MathF.CopySign(box.Height * 0.5f * box.Transform.LocalScale.y, anchor.y - source.y);
        var atSpeaker = Transform.ToLocalPoint(anchor);
        var beside = BesideWhatIsKeptClear(entry, GetShovedSpeechBoxEulers(entry, EulersOf(atSpeaker)));
        atSpeaker = Quaternion.Euler(InView(entry, beside)) * Vector3.Forward * atSpeaker.Length;

        var place = Vector3.Lerp(floating, atSpeaker, CommonCurves.Ease.Evaluate(entry.Anchoredness));
        box.Transform.SetLocalPose(place, Quaternion.LookRotation(place, Vector3.Up));
        entry.FinalCastEulers = EulersOf(place);
        Scale(box, place.z, instant);
        if (stayLevelWithWorld && entry.IsAnchorInView) Level(box.Transform);
        box.SetLocalArrowTarget(ArrowTarget(box, eyeTransform.ToLocalDirection(source - eyeTransform.Position), toAnchor, floating.z));
    }

    /// <summary>What a player paints is not to be written over.</summary>
    private bool IsPainting =>
        IWorksAtTip.IsBrush(rig.Hands[0].InteractionHandController.CurrGrabbedItem)
        || IWorksAtTip.IsBrush(rig.Hands[1].InteractionHandController.CurrGrabbedItem);

    /// <summary>Who looks down at things before a host still sees his face, at the upper edge of the view.</summary>
    private float BesideFace(SpeechBoxEntry entry, Vector2 card, Vector3 toFace)
    {
        var face = DirectionInView(toFace);
        float radius = MathF.Atan(radiusOfFace / toFace.Length) * Maths.ToDegrees;
        bool isAtItsHeight = !ReferenceEquals(entry.SpeechBox.Caption.Speaker, rig.Head)
            && MathF.Abs(card.x - face.x) < radius + (entry.VerticalOccupiedAngle / 2f);
        float aside = radius + (entry.HorizontalOccupiedAngle / 2f);
        if (!isAtItsHeight || MathF.Abs(face.y) > WidthOfView / 2f) entry.SideOfFace = 0f;
        else if (entry.SideOfFace == 0f) entry.SideOfFace = face.y > 0f ? -1f : 1f; // where there is more room
        return entry.SideOfFace switch
        {
            0f => card.y,
            < 0f => MathF.Min(card.y, face.y - aside),
            _ => MathF.Max(card.y, face.y + aside),
        };
    }

    private static float Within(float degrees, float span) => Math.Clamp(degrees, -MathF.Max(span, 0f) / 2f, MathF.Max(span, 0f) / 2f);

    private static Vector2 EulersOf(Vector3 way) => (Vector2)AngleUtils.NormalizedAngles(Quaternion.LookRotation(way, Vector3.Up).EulerAngles);

    private static void Level(Transform tilted)
    {
        var angles = tilted.EulerAngles;
        tilted.EulerAngles = new(angles.x, angles.y, 0f);
    }

    /// <summary>Pitch and yaw from where the eyes look, both measured against the horizon.</summary>
    private Vector2 DirectionInView(Vector3 way)
    {
        var ahead = eyeTransform.Forward;
        return new(Pitch(way) - Pitch(ahead), Vector3.SignedAngle(Flat(ahead), Flat(way), Vector3.Up));

        static Vector3 Flat(Vector3 v) => new(v.x, 0f, v.z);
        static float Pitch(Vector3 v) => Vector3.SignedAngle(Flat(v), v, Vector3.Cross(Vector3.Up, Flat(v)));
    }

    private float Depth(float anchorDistance, float offAxis, bool isInView) => captionBoxDepthMode switch
    {
        CaptionBoxDepthMode.UseMinimumDepth => captionBoxMinDepth,
        CaptionBoxDepthMode.UseAnchorDistance => MathF.Max(captionBoxMinDepth, anchorDistance),
        CaptionBoxDepthMode.GazeInterpolate => Maths.Lerp(captionBoxMinDepth, anchorDistance, (90f - offAxis) / 60f),
        CaptionBoxDepthMode.GazeThreshold => isInView ? MathF.Max(captionBoxMinDepth, anchorDistance) : captionBoxMinDepth,
        _ => 0f,
    };

    /// <summary>Cards make way for those that are more in focus, by the shorter way. One that
    /// closes stays where it is read, and the next waits beside it.</summary>
    private Vector2 GetShovedSpeechBoxEulers(SpeechBoxEntry entry, Vector2 eulers)
    {
        if (unfocusedCaptionBoxShoveFactor <= 0f || entry.SpeechBox.IsClosing) return eulers;

        foreach (var other in deployedSpeechBoxEntries)
        {
            if (other == entry || (!other.SpeechBox.IsClosing && other.SpeechBox.Focusedness <= entry.SpeechBox.Focusedness)) continue;

            float height = (other.VerticalOccupiedAngle + (unfocusedCaptionBoxScalar * entry.VerticalOccupiedAngle)) / 2f;
            float width = (other.HorizontalOccupiedAngle + (unfocusedCaptionBoxScalar * entry.HorizontalOccupiedAngle)) / 2f;
            float overlapHeight = height - MathF.Abs(eulers.x - other.FinalCastEulers.x), overlapWidth = width - MathF.Abs(eulers.y - other.FinalCastEulers.y);
            if (overlapHeight <= 0f || overlapWidth <= 0f) continue;

            if (overlapWidth < overlapHeight) eulers.y = Shoved(eulers.y, other.FinalCastEulers.y, width);
            else eulers.x = Shoved(eulers.x, other.FinalCastEulers.x, height);
        }
        return eulers;

        float Shoved(float angle, float from, float by) =>
            angle > from ? MathF.Max(angle, from + (by * unfocusedCaptionBoxShoveFactor)) : MathF.Min(angle, from - (by * unfocusedCaptionBoxShoveFactor));
    }

    /// <summary>By the shortest way, but always in view: there it rather lies over a little of what is too large.</summary>
    private Vector2 BesideWhatIsKeptClear(SpeechBoxEntry entry, Vector2 eulers)
    {
        var (atFirst, speaker) = (eulers, default(IKeptClear));
        foreach (var thing in CaptionManager.Instance.KeptClear)
            if (ReferenceEquals(thing, entry.SpeechBox.Caption.Speaker)) speaker = thing;
            else KeepClear(thing);
        if (speaker is not null && eulers != atFirst) KeepClear(speaker); // beside whom it was before something pushed it away
        return eulers;

        void KeepClear(IKeptClear thing)
        {
            if (Hidden(entry, eulers, thing) <= 0f) return;

            var (middle, apart) = Around(entry, thing);
            var (card, nearest, least) = (eulers, eulers, float.PositiveInfinity);
            Try(new(middle.x - apart.x, card.y));
            Try(new(middle.x + apart.x, card.y));
            Try(new(middle.x - apart.x, middle.y)); // there is more room above the middle of what is wide
            Try(new(card.x, middle.y - apart.y));
            Try(new(card.x, middle.y + apart.y));
            eulers = nearest;

            void Try(Vector2 beside)
            {
                beside = InView(entry, beside);
                float hidden = Hidden(entry, beside, thing);
                foreach (var other in CaptionManager.Instance.KeptClear)
                    if (other.IsBeforeEyes && !ReferenceEquals(other, thing)) hidden += Hidden(entry, beside, other);
                float way = Vector2.Distance(card, beside) + (hidden * (thing.IsBeforeEyes ? WhollyOverWhatIsUsed : WhollyOverThings));
                if (way < least) (nearest, least) = (beside, way);
            }
        }
    }

    /// <summary>How much of a card lies over a thing, or the thing over the card.</summary>
    private float Hidden(SpeechBoxEntry entry, Vector2 eulers, IKeptClear thing)
    {
        var place = Transform.ToLocalPoint(thing.Middle);
        if (place.z < 0f || place.Length > thing.FarthestReader) return 0f;

        var (middle, apart) = Around(entry, thing);
        return Maths.Clamp01((apart.x - MathF.Abs(eulers.x - middle.x)) / entry.VerticalOccupiedAngle)
            * Maths.Clamp01((apart.y - MathF.Abs(eulers.y - middle.y)) / entry.HorizontalOccupiedAngle);
    }

    /// <summary>Where a thing is seen, and how far from there a card's middle is beside it.</summary>
    private (Vector2 Middle, Vector2 Apart) Around(SpeechBoxEntry entry, IKeptClear thing)
    {
        var place = Transform.ToLocalPoint(thing.Middle);
        var middle = EulersOf(place);
        var half = new Vector2(MathF.Atan(thing.HalfSize.y / place.Length), MathF.Atan(thing.HalfSize.x / place.Length)) * Maths.ToDegrees;
        if (!thing.IsFace)
        {
            // What is flat fills fewer degrees on its side away from the middle of the view.
            var across = Vector3.Right * thing.HalfSize.x;
            float left = EulersOf(place - across).y, right = EulersOf(place + across).y;
            (middle.y, half.y) = ((left + right) / 2f, (right - left) / 2f);
        }
        return (middle, half + (new Vector2(entry.VerticalOccupiedAngle, entry.HorizontalOccupiedAngle) / 2f));
    }

    /// <summary>Cards farther away are larger, so that they are read as easily; quiet and unfocused ones are smaller.</summary>
    private void Scale(CaptionBoxController box, float depth, bool instant)
    {
        float size = scaleMultiplier * (0.5f + (0.5f * GetPerceivedCaptionLoudness(box.Caption))) * (depth * captionBoxBaseScale / captionBoxMinDepth)
            * Maths.Lerp(unfocusedCaptionBoxScalar, 1f, box.Focusedness);
        var wanted = Vector3.One * MathF.Max(size, captionBoxBaseScale);
        box.Transform.LocalScale = box.IsCaptionScaleLerpingEnabled && !instant
            ? Vector3.Lerp(box.Transform.LocalScale, wanted, Time.Delta * scaleLerpingMultiplierIfEnabled)
            : wanted;
    }

    /// <summary>Where the arrow points in the card's plane; zero hides it.</summary>
    /// <param name="toSource">As the eyes see it.</param>
    private Vector2 ArrowTarget(CaptionBoxController box, Vector3 toSource, Vector3 toAnchor, float depth)
    {
        if (ReferenceEquals(box.Caption.Speaker, rig.Head)) return default;

        // One behind the player is pointed at sideways.
        var way = new Vector3(toSource.x, toSource.y * Maths.Clamp01(toSource.z + 1f), MathF.Max(toSource.z, 0.1f));
        if (way.x == 0f && way.y == 0f) way.y = 0.01f;
        var target = (Vector2)box.Transform.ToLocalPoint(eyeTransform.ToWorldPoint(way * (depth / way.z)));
        if (eyeTransform.ToLocalDirection(toAnchor).z > 0f) return target;

        return (target == Vector2.Zero ? Vector2.Up : target.Normalized) * 10f;
    }

    private float GetPerceivedCaptionLoudness(Caption caption)
    {
        float distance = Vector3.Distance(eyeTransform.Position, caption.GetSourcePosition()) / caption.LoudnessScale;
        return baseFadeStartDist == baseFadeEndDist ? 1f : 1f - Maths.InverseLerp(baseFadeStartDist, baseFadeEndDist, distance);
    }

    /// <summary>Who speaks loudly, has just begun, still has much to say, or is looked at, is read first.</summary>
    private float GetSpeechBoxEntryPriority(SpeechBoxEntry entry)
    {
        var caption = entry.SpeechBox.Caption;
        float now = CaptionManager.Instance.UpdateMode == CaptionUpdateMode.Unscaled ? Time.RealNow : Time.Now;
        float offAxis = Vector3.Angle(eyeTransform.Forward, caption.GetSourcePosition() - eyeTransform.Position);
        return GetPerceivedCaptionLoudness(caption) + (1.5f * Maths.Clamp01(caption.StartTime - now + 1f)) + (0.5f * Maths.Clamp01(caption.EndTime - now))
            + Maths.Clamp01(1f - (offAxis / 180f));
    }
}

/*
 * Holds the timed marks of a spoken line: one kind changes the face, the other the gaze. A
 * BotActionData lists them, and when the voice controller reports that one is due, Bot reads its
 * values and calls its face controller or one of its LookAt methods. The marks only carry data and
 * can tell whether they are complete.
 */
using QuillfenVR;

/// <summary>Something that happens at a moment of a line.</summary>
public abstract class BotAnimationSpecialKeyframe
{
    /// <summary>Seconds from the start of the voice.</summary>
    [Authored] private float time;

    public float Time => time;
    public void EditorSetTime(float value) => time = value;

    /// <summary>For tools that point out what an author forgot.</summary>
    public abstract bool IsSetUpCorrectly();
}

/// <summary>The face changes.</summary>
public class BotAnimationEmoteKeyframe : BotAnimationSpecialKeyframe
{
    [Authored] private BotFaceEmote emote;
    [Authored] private Texture customGraphic;
    /// <summary>
    /// Bot passes this on only with a CustomGraphic emote; with any other emote it goes unread
    /// there.
    /// </summary>
    [Authored] private bool suppressGlassesAnim;

    public BotAnimationEmoteKeyframe() { }

    /// <summary>
    /// Leaves time at 0, the start of the voice, until EditorSetTime is called.
    /// </summary>
    public BotAnimationEmoteKeyframe(BotFaceEmote emote, Texture customGraphic, bool suppressGlassesAnim) =>
        (this.emote, this.customGraphic, this.suppressGlassesAnim) = (emote, customGraphic, suppressGlassesAnim);

    public BotFaceEmote Emote => emote;
    public Texture CustomGraphic => customGraphic;

    /// <summary>Glasses stay down before the graphic.</summary>
    public bool SuppressGlassesAnim => suppressGlassesAnim;

    public void EditorSetEmote(BotFaceEmote value) => emote = value;
    public void EditorSetCustomGraphic(Texture value) => customGraphic = value;
    public void EditorSetSuppressGlassesAnim(bool value) => suppressGlassesAnim = value;

    /// <summary>
    /// Happy without a texture passes; CustomGraphic without one fails, as it would have nothing to
    /// show.
    /// </summary>
    public override bool IsSetUpCorrectly() => emote != BotFaceEmote.CustomGraphic || customGraphic != null;
}

/// <summary>The bot looks elsewhere.</summary>
public class BotAnimationLookAtKeyframe : BotAnimationSpecialKeyframe
{
    [Authored] private Bot.LookAtTypes lookAtType = Bot.LookAtTypes.Default;
    [Authored] private UniqueObjectData uniqueObjectData;

    /// <summary>Degrees about the world's y.</summary>
    [Authored] private float worldAngle;

    public Bot.LookAtTypes LookAtType => lookAtType;
    public UniqueObjectData UniqueObjectData => uniqueObjectData;
    public float WorldAngle => worldAngle;

    public void EditorSetLookAtType(Bot.LookAtTypes value) => lookAtType = value;
    public void EditorSetUniqueObjectData(UniqueObjectData value) => uniqueObjectData = value;
    public void EditorSetWorldAngle(float value) => worldAngle = value;

    /// <summary>
    /// Only Object needs a target. SpecificAngle passes even with worldAngle at 0, which is a
    /// direction like any other.
    /// </summary>
    public override bool IsSetUpCorrectly() => lookAtType != Bot.LookAtTypes.Object || uniqueObjectData != null;
}

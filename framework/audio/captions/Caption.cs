namespace QuillfenVR.Audio;

public enum CaptionType { Speech, SoundEffect, Music }

/// <summary>One text on screen for something that is heard.</summary>
/// <param name="customCaptionBoxPrefab">Shown in a box of this kind instead of the usual one.</param>
/// <param name="contextData">For whoever made it; nobody else reads it.</param>
public class Caption(CaptionType captionType, string text, float duration, object speaker, CaptionBoxController customCaptionBoxPrefab = null, object contextData = null)
{
    public CaptionBoxController CustomCaptionBoxPrefab { get; set; } = customCaptionBoxPrefab;
    public object ContextData { get; set; } = contextData;

    /// <summary>Where the sound comes from, in the space of the thing that it moves with, or in the world without one.</summary>
    public Transform Parent { get; set; }
    public Vector3 LocalSourcePosition { get; set; }

    // From there to where a box is anchored.
    public Vector3 LocalAnchorOffset { get; set; }
    public Vector3 WorldAnchorOffset { get; set; }

    public Sprite Icon { get; set; }

    /// <summary>A speaker twice as loud is read as far away as one at half the distance.</summary>
    public float LoudnessScale { get; set; } = 1f;

    public CaptionType CaptionType { get; } = captionType;
    public string Text { get; } = text;

    /// <summary>Game time at which it appears; 0 until somebody queues or shows it.</summary>
    public float StartTime { get; private set; }

    /// <summary>Seconds; 0 stays until it is taken away.</summary>
    public float Duration { get; } = duration;
    public float EndTime => Duration > 0f ? StartTime + Duration : float.PositiveInfinity;

    /// <summary>Whose captions share a box. Compared by identity.</summary>
    public object Speaker { get; } = speaker;

    public void SetStartTime(float time) => StartTime = time;

    public Vector3 GetSourcePosition() => Parent == null ? LocalSourcePosition : Parent.ToWorldPoint(LocalSourcePosition);

    public Vector3 GetAnchorPosition()
    {
        var anchor = GetSourcePosition() + WorldAnchorOffset;
        return Parent == null ? anchor : anchor + Parent.ToWorldVector(LocalAnchorOffset);
    }
}

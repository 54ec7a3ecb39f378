namespace QuillfenVR;

/// <summary>An instrument for the lips. There a mouse lifts its far end, moves the lips along it, or works its slide.</summary>
public interface IPlayedAtLips
{
    /// <summary>What the lips touch. It looks at them.</summary>
    Transform Mouthpiece { get; }

    /// <summary>Degrees up and down.</summary>
    float MostTilt => 0f;

    /// <summary>Metres to the left and the right.</summary>
    float MostShift => 0f;

    /// <summary>What the other hand would do.</summary>
    /// <param name="share">Of its way, from 0 to 1.</param>
    void MoveSlide(float share) { }
}

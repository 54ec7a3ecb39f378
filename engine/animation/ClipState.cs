namespace Tidewick.Engine;

/// <summary>One clip on a player: where it stands, and how much it counts.</summary>
public sealed class ClipState
{
    internal ClipState(string name, AnimationClip clip) => (Name, Clip) = (name, clip);

    public string Name { get; }
    public AnimationClip Clip { get; }
    public float Length => Clip.Length;

    /// <summary>Moves on and takes part in the pose.</summary>
    public bool Enabled { get; set; }

    /// <summary>0 to 1. Within a layer, weights that sum up to more than 1 are scaled down to it.</summary>
    public float Weight { get; set; } = 1;

    /// <summary>1 is as recorded; below 0 plays backwards.</summary>
    public float Speed { get; set; } = 1;

    /// <summary>Seconds since the clip's start; goes on counting through loops.</summary>
    public float Time { get; set; }

    /// <summary>The same in clip lengths: 1 is the end.</summary>
    public float NormalizedTime
    {
        get => Length > 0 ? Time / Length : 0;
        set => Time = value * Length;
    }

    /// <summary>Higher layers take their share of the pose first; lower ones get what they leave.</summary>
    public int Layer { get; set; }

    public ClipWrap Wrap { get; set; }

    /// <summary>Adds its movement (its difference from the clip's first pose) on top of the others instead of sharing with them.</summary>
    public bool IsAdditive { get; set; }

    /// <summary>Lets the clip move only this object, or also all below it. Call again for more; without any it moves all.</summary>
    public void LimitTo(Transform part, bool andBelow = true) => throw new NotImplementedException();
    public void RemoveLimit(Transform part) => throw new NotImplementedException();
}

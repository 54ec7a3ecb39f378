namespace QuillfenVR;

/// <summary>Falls more slowly than other things, as a paper plane: who throws it aims almost straight at the mark.</summary>
public interface IGlides
{
    /// <summary>1 for what falls like a stone.</summary>
    float Weight { get; }

    /// <summary>Metres per second squared, below zero for down.</summary>
    public static float GravityOn(Component thing) => Physics.Gravity.y * WeightOf(thing);

    public static float WeightOf(Component thing) => thing.Get<IGlides>()?.Weight ?? 1f;
}

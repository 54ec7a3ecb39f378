namespace Tidewick.Engine;

/// <summary>The player's head and hands.</summary>
/// <remarks>
/// They are moved by whoever is the <see cref="Mover"/>: the game's own controls for mouse and keys, a recorded script,
/// or the runtime of a real headset. Without one they rest where a standing player has them.
/// </remarks>
public sealed class Headset
{
    public TrackedDevice Head { get; } = new(new Vector3(0, 1.65f, 0), Quaternion.Identity);
    public TrackedHand LeftHand { get; } = new(new Vector3(-0.2f, 1.25f, 0.35f));
    public TrackedHand RightHand { get; } = new(new Vector3(0.2f, 1.25f, 0.35f));

    /// <summary>Somebody wears it.</summary>
    public bool IsWorn { get; set; } = true;

    /// <summary>Width and depth of the area in which the player can walk; zero while nobody has measured it.</summary>
    public Vector2 PlayArea { get; set; }

    /// <summary>Reports poses and buttons once a frame, when its keys and mouse are known. Take it only while it is free: <c>Mover ??= Move</c>.</summary>
    public Action<Headset>? Mover { get; set; }

    internal void BeginFrame(float seconds)
    {
        try
        {
            Mover?.Invoke(this);
        }
        catch (Exception fault)
        {
            Log.Exception(fault, this);
        }
        Head.BeginFrame(seconds);
        LeftHand.BeginFrame(seconds);
        RightHand.BeginFrame(seconds);
    }
}

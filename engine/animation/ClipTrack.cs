namespace Tidewick.Engine;

/// <summary>What a track of a clip changes.</summary>
internal enum TrackKind
{
    Position,
    Rotation,
    Scale,

    /// <summary>Place, turn and size, counted from how the object stood before any clip moved it.</summary>
    Shift,
    Bend,
    Stretch,
    Active,
    BlendShape,

    /// <summary>A field or property of a component.</summary>
    Member,
}

/// <summary>One thing that a clip changes: on which object, what, and how over time.</summary>
/// <param name="Target">The name of an object below the player, or the way to it; empty for the player's own.</param>
/// <param name="Component">For a member: the component's class.</param>
/// <param name="Name">Of the member or blend shape.</param>
/// <param name="Curves">One for each number of the value; rotations have three, in degrees.</param>
internal sealed record ClipTrack(string Target, TrackKind Kind, Curve[] Curves, string Component = "", string Name = "")
{
    public bool IsRotation => Kind is TrackKind.Rotation or TrackKind.Bend;

    /// <summary>Tracks with the same slot change the same thing of an object.</summary>
    public (TrackKind Kind, string Component, string Name) Slot => (Kind switch
    {
        TrackKind.Shift => TrackKind.Position,
        TrackKind.Bend => TrackKind.Rotation,
        TrackKind.Stretch => TrackKind.Scale,
        _ => Kind,
    }, Component, Name);

    public Vector4 At(float seconds)
    {
        var value = default(Vector4);
        for (int i = 0; i < Curves.Length; i++) value[i] = Curves[i].Evaluate(seconds);
        if (!IsRotation) return value;

        var turn = Quaternion.Euler(value.x, value.y, value.z);
        return new Vector4(turn.x, turn.y, turn.z, turn.w);
    }
}

/// <summary>A call that a clip makes at a time: a public method of one of the player's neighbours.</summary>
internal readonly record struct ClipEvent(float Time, string Method, string? Argument);

namespace QuillfenVR;

/// <summary>A held thing that does something where its end touches, as a brush.</summary>
public interface IWorksAtTip
{
    /// <summary>The tip, and the way it points: away from the hand.</summary>
    Ray Tip { get; }

    /// <summary>Waits over what it is for, and comes down when it is used.</summary>
    bool Strikes => false;

    /// <summary>Draws back before what can be hit, and goes right through it.</summary>
    bool Punches => false;

    /// <summary>Works on its way, too, and so isn't lifted for it.</summary>
    bool Draws => false;

    /// <summary>Goes right onto what it touches, to take it along: a skewer, a net.</summary>
    bool Catches => false;

    /// <summary>Comes slowly, and to nothing that it only passes: butterflies flee a fast hand.</summary>
    bool Sneaks => false;

    /// <summary>Comes down onto things, past all that lies beside them.</summary>
    bool Pierces => false;

    /// <summary>Goes into the middle of this, from above: at its edge, the way in would lead through what it lies on.</summary>
    bool Takes(GrabbableItem thing) => false;

    /// <summary>It needn't touch this any longer, and would only push it over.</summary>
    bool HasDone(Body thing) => false;

    /// <summary>So many metres deeper it is pressed while it is used: soft bristles.</summary>
    float Give => 0f;

    /// <summary>Who holds it looks at what it draws on.</summary>
    static bool IsBrush(GrabbableItem held) => held && held.Get<IWorksAtTip>() is { Draws: true };
}

namespace QuillfenVR;

/// <summary>What a player means who leads a hand with a pointer. A tracked hand has no guide: it shows by itself what it is about.</summary>
public sealed class HandGuide
{
    /// <summary>Taken before anything that is nearer to the palm.</summary>
    public GrabbableItem Wanted { get; set; }

    /// <summary>An empty hand is about to press a button, or steadies what the other one holds, and takes nothing that lies before it.</summary>
    public bool Presses { get; set; }

    /// <summary>The player points at nothing for an empty hand: what happens to be beside it isn't meant.</summary>
    public bool IsIdle { get; set; }

    /// <summary>An empty hand that reaches for a loose thing, or waits, goes through what it would knock over.</summary>
    public bool IsSoft { get; set; }

    /// <summary>The finger means to press. Off, the hand only passes by, whatever it brushes.</summary>
    public bool IsPressing { get; set; }

    /// <summary>The player has moved it just now: what comes to a hand at rest isn't struck by it.</summary>
    public bool IsLed { get; set; }

    /// <summary>What lies under the pointer, or did when the player clicked: of two notes that the hand touches, this one is meant.</summary>
    public Body Pointed { get; set; }

    /// <summary>The tool in the hand comes down now; otherwise it is only on its way.</summary>
    public bool IsStriking { get; set; }

    /// <summary>Just inside what it is to strike, in the world: not what it meets on its way there.</summary>
    public Vector3 Struck { get; set; }

    /// <summary>The brush in the hand goes between canvas and paint, through the loose things that lie there.</summary>
    public bool IsDrawing { get; set; }

    /// <summary>The player has led the held thing to where they point now, and stays there.</summary>
    public bool HasArrived { get; set; }

    /// <summary>The hand brings the thing to where it goes, as into its stand.</summary>
    public bool PutsDown { get; set; }

    /// <summary>The held thing hangs there once it is let go, though another place may be nearer to it.</summary>
    public AttachPoint Slot { get; set; }

    /// <summary>Where on that, in the world; null where it has only one place.</summary>
    public Vector3? Place { get; set; }

    /// <summary>How a held thing flies off that is let go now; null where the hand's own motion tells.</summary>
    public Vector3? Throw { get; set; }

    /// <summary>At whom the player points with a held thing; null while it is being used. Not meant is who
    /// only came under the pointer, and whom that passes is offered nothing.</summary>
    public (Transform Host, bool IsMeant, bool IsPassed)? Offer { get; set; }

    /// <summary>What lies far off where the player points while using a held thing, and how fast it moves; null where the hand's own aim tells.</summary>
    public (Vector3 Place, Vector3 Velocity)? Mark { get; set; }

    /// <summary>The player brings what the hand holds to this: it isn't only met on the way.</summary>
    public bool Touches(Body thing) => Pointed == thing && HasArrived && !PutsDown;
}

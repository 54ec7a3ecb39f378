namespace QuillfenVR;

/// <summary>One hand holds it and aims, the other one draws it and lets go: a slingshot.</summary>
public interface IDrawnByOtherHand
{
    /// <summary>Where the drawing hand takes hold, and the way it goes from there.</summary>
    Ray Draw { get; }
    float LongestDraw { get; } // metres

    /// <summary>Where a pointer wants the shot to go.</summary>
    Vector3 Mark { set; }

    /// <summary>Gives an empty hand something to shoot.</summary>
    void Load(InteractionHandController hand);
}

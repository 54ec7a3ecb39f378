namespace QuillfenVR;

/// <summary>A thing that only goes round an axis. Whoever holds it goes round, too. In the world.</summary>
public interface ITurnsRound
{
    Vector3 AxisCenter { get; }
    Vector3 AxisDirection { get; }
}

namespace QuillfenVR;

/// <summary>Stays in the air where it is let go, also until the guest is back.</summary>
public interface IHangsInAir
{
    bool HangsInAir { get; }
}

namespace QuillfenVR;

/// <summary>Stays in the air where it is let go, also until the guest is back.</summary>
public interface IHangsInAir
{
    bool HangsInAir { get; }

    /// <summary>Wherever that is. Else only where it was made to hang, until a hand takes it.</summary>
    bool StaysWhereLetGo => true;
}

namespace QuillfenVR;

/// <summary>The identity of one object across all scenes and saves.</summary>
public class UniqueObjectData : Asset
{
    public string UniqueName => Name;
}

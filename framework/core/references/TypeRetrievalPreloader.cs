namespace QuillfenVR;

/// <summary>Looks classes up while a scene starts, so that saves and brains find them at once.</summary>
public class TypeRetrievalPreloader : Component
{
    [Authored] private string[] _assemblyQualifiedTypeNames = [];

    protected override void OnCreated()
    {
        foreach (string name in _assemblyQualifiedTypeNames)
            if (!string.IsNullOrEmpty(name)) TypeRetrieval.GetType(name);
    }
}

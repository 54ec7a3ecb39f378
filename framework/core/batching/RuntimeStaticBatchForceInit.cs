/*
 * Calls Init on scenery pieces at its own creation, first on those below the listed parents, then
 * on those listed singly.
 */
namespace QuillfenVR;

/// <summary>Lets scenery join its group that is still switched off.</summary>
public class RuntimeStaticBatchForceInit : Component
{
    [Authored] private SceneObject[] parentObjects = [];
    [Authored] private RuntimeStaticBatchObject[] objectsToInit = [];

    protected override void OnCreated()
    {
        foreach (var parent in parentObjects)
            foreach (var piece in parent.AllBelow<RuntimeStaticBatchObject>(includeInactive: true)) piece.Init();
        // A piece that also lies below a listed parent gets Init twice.
        foreach (var piece in objectsToInit) piece.Init();
    }
}

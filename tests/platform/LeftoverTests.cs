/*
 * Opens one scene, moves through most scene groups in turn within one TestWorld, unloads what is
 * not active, and then searches the delegates of the components still loaded for targets that have
 * been destroyed. The findings are gathered before the assertion, so one run names them together.
 */
using System.Reflection;
using QuillfenVR.SceneManagement;

namespace Tidewick.Tests.Platform;

public sealed class LeftoverTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void NobodyListensAfterTheirEnd()
    {
        Resort.Open("TravelMuseum");
        foreach (var place in MultiSceneController.Instance.SceneGroups)
        {
            if (place.Name is Scenes.LOADING or Scenes.BLANK or "DevTools") continue; // two lead on by themselves, and one has copies of what the others have

            MultiSceneController.Instance.DoSceneGroupTransition(place.Name);
            // Five steps pass before IsOpen counts, so that the place just left can't end the
            // wait; 900 steps is the limit.
            for (int i = 0; i < 900 && (i < 5 || !Resort.IsOpen); i++) world.Step();
            world.Step(10);
        }
        foreach (var scene in world.Scenes.Loaded.ToArray())
            if (scene != world.Scenes.Active) world.Scenes.Unload(scene);

        // Reflection hides a base type's private fields, hence the climb through BaseType. A
        // listener that matches the pattern but tests false has been destroyed.
        var found = new SortedSet<string>();
        foreach (var thing in world.Scenes.FindAll<Component>(includeInactive: true))
            for (var type = thing.GetType(); type != null; type = type.BaseType)
                foreach (var field in type.GetFields(BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.Public | BindingFlags.DeclaredOnly))
                    foreach (var call in (field.GetValue(thing) as Delegate)?.GetInvocationList() ?? [])
                        if (call.Target is EngineObject listener && !listener) found.Add($"{listener.GetType().Name} still hears {type.Name}.{field.Name}");
        Assert.Empty(found);
    }
}

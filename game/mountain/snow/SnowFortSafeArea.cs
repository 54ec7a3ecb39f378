/*
 * Destroys the sand cubes inside the given boxes whenever a castle has been created, one box a
 * frame.
 */
using System.Collections;

/// <summary>Keeps the place free where the player stands when a fort rises around it.</summary>
public class SnowFortSafeArea : Component
{
    [Authored] private SandCastleDisplayLocation displayLocation;
    [Authored] private BoxCollider[] unsafeTriggers = [];

    /// <summary>
    /// Shared by the queries; only the first count entries belong to the latest one.
    /// </summary>
    private readonly Collider[] found = new Collider[64];
    private Routine removingCubesRoutine;

    protected override void OnEnabled() => displayLocation.OnCastleCreated += RemoveUnsafeCubes;
    protected override void OnDisabled() => displayLocation.OnCastleCreated -= RemoveUnsafeCubes;

    private void RemoveUnsafeCubes()
    {
        // A new castle starts the clearing again from the first box, and two routines never fill
        // the same buffer by turns.
        Stop(removingCubesRoutine);
        removingCubesRoutine = Start(RemoveUnsafeCubesAsync());
    }

    private IEnumerator RemoveUnsafeCubesAsync()
    {
        foreach (var trigger in unsafeTriggers)
        {
            // The query wants half the size: a box 2 m wide reaches 1 m to each side.
            int count = Physics.OverlapBox(trigger.Transform.Position, trigger.Size / 2f, trigger.Transform.Rotation, found);
            for (int i = 0; i < count; i++)
                if (found[i].GetAbove<SandCubeController>() is { } cube) Destroy(cube.SceneObject); // what the guest has left there stays
            yield return null;
        }
    }
}

/*
 * Runs a row of breakable targets of which one is shown at a time. The first OnEnabled spawns them
 * in the order of the spawners and hides them, and targetIndex says which is up. Each break moves
 * the index on and shows the next. List and index are kept while the component is disabled, so the
 * puzzle goes on where it was.
 */
using System.Globalization;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Targets that come one at a time: the next is there when the last is broken.</summary>
public class LogTargetPuzzle : Component
{
    /// <summary>A target, and what is there or not.</summary>
    public readonly record struct LogTargetStruct(BreakableItem Target, SceneObject ObjectToDisable);

    /// <summary>They wait until they are told to spawn.</summary>
    [Authored] private SceneObjectTemplateSpawner[] targetSpawnersInOrder = [];
    [Authored] private SoundClip successAudio;

    private readonly List<LogTargetStruct> targetsInOrder = [];
    private int targetIndex;

    protected override void OnEnabled()
    {
        if (targetsInOrder.Count == 0 && !SpawnTargets()) return;

        foreach (var target in targetsInOrder)
        {
            // On a later enable, targets that are gone are passed over; the rest are hidden until
            // ShowCurrent picks one.
            if (!target.Target) continue;

            target.Target.OnBreak += Target_OnBreak;
            target.ObjectToDisable.SetActive(false);
        }
        ShowCurrent();
    }

    protected override void OnDisabled()
    {
        foreach (var (target, _) in targetsInOrder)
            if (target is not null) target.OnBreak -= Target_OnBreak;
    }

    private bool SpawnTargets()
    {
        foreach (var spawner in targetSpawnersInOrder)
        {
            if (spawner.SpawnsByItself)
            {
                Log.Error("Log Targets need to not be set to spawn on awake or start!", spawner);
                // Emptied so that the count is 0 again and the next enable makes a new attempt.
                targetsInOrder.Clear();
                return false;
            }
            var made = spawner.SpawnObject();
            var target = made.Get<LogTarget>();
            targetsInOrder.Add(new(target.Breakable, made));
            // Counted after the target was added, so the first one reads 1.
            target.Label.Value = targetsInOrder.Count.ToString(CultureInfo.InvariantCulture);
        }
        return true;
    }

    private void Target_OnBreak(BreakableItem broken)
    {
        targetIndex++;
        if (successAudio != null) AudioManager.Instance?.Play(successAudio, broken.Transform.Position);
        ShowCurrent();
    }

    private void ShowCurrent()
    {
        // After the last break the index equals the count, which is out of range, and nothing more
        // is shown.
        if (MathUtils.IsIndexInRange(targetsInOrder, targetIndex) && targetsInOrder[targetIndex].ObjectToDisable.Alive is { } next) next.SetActive(true);
    }
}

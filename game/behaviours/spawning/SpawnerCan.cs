/*
 * Detaching the lid marks the can as opened, draws one template at random and starts a coroutine.
 * This spawns the item, attaches it to the spawner point, and then scales and moves that point, so
 * that the item grows and travels along with it. At the end the item is detached and put into the
 * world, and the point returns to where it began, ready for another opening.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;

/// <summary>A can out of which something far too large grows when it is opened.</summary>
public class SpawnerCan : PropertyItem, IUsedUp
{
    [Authored] private AttachPoint lidPoint, spawnerPoint;
    [Authored] private float timeForItemToSpawn = 0.5f;

    /// <summary>Where what grows has its place in the end.</summary>
    [Authored] private Transform targetSpawnerPointPosition;
    [Authored] private AttachItemAssimilator assimilator;
    [Authored] private ParticleSystem onSpawnParticleEffect;
    [Authored] private SoundClip onSpawnAudio;
    [Authored] private WorldItem[] possiblePrefabsToSpawn = [];
    [SaveAndLoad] private bool alreadyOpened;

    /// <summary>With its lid on again, it holds another surprise.</summary>
    bool IUsedUp.IsUsedUp => alreadyOpened && !lidPoint.HasChildren;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        lidPoint.OnChildDetached += LidRemoved;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        lidPoint.OnChildDetached -= LidRemoved;
    }

    /// <summary>An opened can comes back without its lid.</summary>
    public override void DeserializationCompleted()
    {
        if (alreadyOpened) lidPoint.InitialChildCount = 0;
    }

    private void LidRemoved(AttachPoint point, Attachment attachment)
    {
        if (!IsActive || attachment.ChildItem.IsBeingDestroyed) return; // a loaded game brings its own lid

        // Set before the draw, so the can counts as opened even when the drawn entry is null and
        // nothing comes out.
        alreadyOpened = true;
        StateChanged();
        int drawn = SharedRandom.Range(0, possiblePrefabsToSpawn.Length);
        if (possiblePrefabsToSpawn[drawn] == null) Log.Error($"Tuna can wants to spawn null prefab at possiblePrefabsToSpawn[{drawn}]. Skipping spawn", this);
        else Start(SpawnObject_Async(possiblePrefabsToSpawn[drawn]));
    }

    private IEnumerator SpawnObject_Async(WorldItem template)
    {
        yield return null; // the lid is still coming off

        var item = SpawnUtils.SpawnFromTemplate(template, spawnerPoint.Transform.Position, spawnerPoint.Transform.Rotation);
        ItemRetrievalManager.Instance?.NoteByproduct(template.SceneObject, countedAs: WorldItem.Data);
        assimilator.Assimilate(item);
        item.GetPropertyItem<AttachItem>().ForceAttachTo(spawnerPoint, playEffects: true, mute: false);
        onSpawnParticleEffect.Play();
        AudioManager.Instance.Play(onSpawnAudio, lidPoint.Transform.Position);
        var grows = spawnerPoint.Transform;
        var start = grows.LocalPosition;
        try
        {
            yield return Wait.Over(timeForItemToSpawn, done =>
            {
                // The scale begins at 0.01 instead of zero and then follows done: at 0.5 the item
                // has half its size and is halfway to the target.
                grows.LocalScale = Vector3.One * MathF.Max(done, 0.01f);
                grows.LocalPosition = Vector3.Lerp(start, targetSpawnerPointPosition.LocalPosition, done);
            });
        }
        finally
        {
            // The order matters: full size is restored before the item is let go, and the point
            // goes back only after that, or it would take the item along with it.
            grows.LocalScale = Vector3.One;
            spawnerPoint.ForceDetachChildren(playEffects: true);
            grows.LocalPosition = start;
            // The item may have been destroyed while it grew.
            if (item) item.PutIntoWorld();
        }
    }
}

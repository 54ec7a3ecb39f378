/*
 * Holds four small helpers that don't call each other: a delayed teleport at the start, a log of
 * what enters and leaves a zone, a search for colliders moved without a body, and a label with the
 * build's number. Each is a component that works by itself once it is in a scene.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>Begins at a place of one's choice, for who works on that place.</summary>
public class TeleportOnStartCheatTool : Component
{
    [Authored] private TeleportZoneData targetTeleportZoneData;

    /// <summary>Of several that are loaded together; may be empty.</summary>
    [Authored] private string sceneToActivate = "";

    /// <summary>Seconds.</summary>
    [Authored] private int delayTime;

    protected override void OnStarted() => Start(Go());

    private IEnumerator Go()
    {
        // Waits first, which gives scenes loaded together time to arrive.
        yield return Wait.Seconds(delayTime);
        // An empty name leaves the active scene as it is; otherwise the change is asked for before
        // the teleport.
        if (sceneToActivate.Length > 0) MultiSceneController.Instance.ActivateScene(sceneToActivate, immediate: false);
        TeleportManager.Instance.Teleport(targetTeleportZoneData, instant: false);
    }
}

/// <summary>Writes down what comes into a zone and what leaves it.</summary>
public class CompoundTriggerTest : Component
{
    [Authored] private BaseCollectionZone zone;

    protected override void OnEnabled()
    {
        zone.OnItemEnterTrigger += Entered;
        zone.OnItemExitTrigger += Exited;
    }

    protected override void OnDisabled()
    {
        // Takes off just what OnEnabled attached, so enabling again doesn't log each item twice.
        zone.OnItemEnterTrigger -= Entered;
        zone.OnItemExitTrigger -= Exited;
    }

    private void Entered(PhysicsItem item, BaseCollectionZone entered) => Log.Info($"Enter: {item.Name} is inside.", this);
    private void Exited(PhysicsItem item, BaseCollectionZone left) => Log.Info($"Exit: {item.Name} is outside.", this);
}

/// <summary>Finds colliders that move without a body, which is slow and pushes nothing.</summary>
public class FindUnsyncedColliders : Component
{
    /// <summary>
    /// Smaller changes between two checks count as standing still; the turn is in degrees.
    /// </summary>
    private const float SmallestWay = 0.001f, SmallestTurn = 0.01f;

    [Authored] private float checkInterval = 0.1f;

    private readonly Dictionary<Collider, (Vector3 Position, Quaternion Rotation)> colliders = [];
    private float lastCheck = -1f;

    protected override void OnEnabled()
    {
        // What is known from an earlier enabling is dropped, and places are noted anew, so moves
        // made while disabled aren't reported.
        colliders.Clear();
        foreach (var collider in World.Current.Scenes.FindAll<Collider>())
            if (!collider.Body) colliders[collider] = (collider.Transform.Position, collider.Transform.Rotation);
    }

    protected override void OnFrame()
    {
        if (Time.Now < lastCheck + checkInterval) return;

        lastCheck = Time.Now;
        foreach (var (collider, last) in colliders.ToArray())
        {
            // Destroyed colliders and those that have got a body since leave the list for good,
            // until the next enabling.
            if (!collider || collider.Body)
            {
                colliders.Remove(collider);
                continue;
            }
            var place = collider.Transform;
            // Movement goes first, so a collider that both moved and turned gets one line.
            if (collider.IsActive && Vector3.Distance(place.Position, last.Position) >= SmallestWay) Log.Info($"{collider.Name} moved, not under rigidbody", collider);
            else if (collider.IsActive && Quaternion.Angle(place.Rotation, last.Rotation) >= SmallestTurn) Log.Info($"{collider.Name} rotated, not under rigidbody", collider);
            colliders[collider] = (place.Position, place.Rotation);
        }
    }
}

/// <summary>Shows which state of the sources this build was made from.</summary>
public class ChangesetLabel : Component
{
    [Authored] private Text _label;

    /// <summary>
    /// Number 42 shows as "v. 42"; no build info, or a number of zero or less, shows as unknown.
    /// </summary>
    protected override void OnStarted() => _label.Value = FenBuildInfo.ChangesetUsedForThisBuild is { number: > 0 } built ? $"v. {built.number}" : "v. UNKNOWN";
}

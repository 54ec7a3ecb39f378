/*
 * Throws a copy of the chosen toy forward from this object, on the pad's right trigger or when
 * Launch is called, and keeps a queue of the thrown ones, oldest first, to limit their number.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Throws toys out of the drone. Of those that nobody took up, only the last few stay about.</summary>
public class GamepadObjectLauncher : Component
{
    private const int MostAbout = 8;

    [Authored] private PickupableItem launchablePrefab;

    /// <summary>Newton seconds.</summary>
    [Authored] private float launchStrength = 0.55f;
    [Authored] private SoundClip launchSound;

    private readonly Queue<Unclaimed> launched = [];

    public void SetLaunchable(PickupableItem prefab, float strength) => (launchablePrefab, launchStrength) = (prefab, strength);

    protected override void OnFrame()
    {
        if (Input.Pad.IsLent && Input.Pad[PadControl.RightTrigger].WentUp) Launch();
    }

    public void Launch()
    {
        if (launchablePrefab == null) return;

        // The ninth throw takes the oldest entry out. If its Alive gives null, nothing is
        // destroyed, but the entry leaves the queue all the same.
        if (launched.Count == MostAbout && launched.Dequeue().Alive is { } oldest) Destroy(oldest.SceneObject);
        var toy = launchablePrefab.Copy(Transform.Position, Quaternion.Identity);
        launched.Enqueue(toy.Add<Unclaimed>());
        if (toy.Rigidbody is { } body) body.AddForce(Transform.Forward * launchStrength, ForceKind.Impulse);
        this.PlayHere(launchSound);
    }
}

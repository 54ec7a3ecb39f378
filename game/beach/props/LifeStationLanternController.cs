/*
 * Swaps a string of lanterns between one combined mesh and separate renderers. A collision or a
 * body found awake marks its lantern and, if the string was shown as still, brings up the single
 * lanterns and schedules a check through TimeManager. The check unmarks lanterns whose bodies
 * sleep and repeats until no mark is left, then the combined mesh returns. Marks, bodies and
 * renderers share the index of allLanternsCollisionEvents.
 */
using QuillfenVR;

/// <summary>A string of lanterns, drawn as one while all hang still, and each by itself while something swings.</summary>
public class LifeStationLanternController : Component
{
    private const float BetweenLooks = 0.5f;

    [Authored] private CollisionEvents[] allLanternsCollisionEvents = [];
    [Authored] private Renderer solidCombinedLanternMesh;

    /// <summary>Shown only while lanterns move.</summary>
    [Authored] private Renderer optionalTurnOffWhenStill;

    private bool[] isLanternPhysicsActive = [];
    private Body[] allLanternRigidbodies = [];
    private Renderer[] allLanternRenderers = [];
    private bool areAnyLanternsPhysicsActive;

    protected override void OnCreated()
    {
        isLanternPhysicsActive = new bool[allLanternsCollisionEvents.Length];
        allLanternRigidbodies = Array.ConvertAll(allLanternsCollisionEvents, static l => l.Get<Body>());
        allLanternRenderers = Array.ConvertAll(allLanternsCollisionEvents, static l => l.Get<Renderer>());
        ToggleAllLanternsToSolidState();
    }

    protected override void OnEnabled()
    {
        foreach (var lantern in allLanternsCollisionEvents) lantern.OnEnterCollision += LanternEnterCollision;
    }

    protected override void OnDisabled()
    {
        foreach (var lantern in allLanternsCollisionEvents) lantern.OnEnterCollision -= LanternEnterCollision;
        TimeManager.CancelInvoke(TestIsAllLanternsAreAtRest);
        // OnFrame passes over marked lanterns, so a mark left here would hide that lantern's
        // movement from it after the next enabling.
        Array.Clear(isLanternPhysicsActive);
        if (areAnyLanternsPhysicsActive) ToggleAllLanternsToSolidState();
    }

    public void ToggleAllLanternsToSolidState() => ShowEach(false);
    public void ToggleAllLanternsToActiveState() => ShowEach(true);

    public void LanternsBecamePhysicsActive()
    {
        ToggleAllLanternsToActiveState();
        SetAReminderToTestLanternsState();
    }

    public void SetAReminderToTestLanternsState() => TimeManager.Invoke(TestIsAllLanternsAreAtRest, BetweenLooks);

    public void TestIsAllLanternsAreAtRest()
    {
        // This can only clear marks; Swings alone sets them. With two marked and the second
        // asleep, true, true becomes true, false, and another look follows half a second later.
        for (int i = 0; i < isLanternPhysicsActive.Length; i++) isLanternPhysicsActive[i] &= !allLanternRigidbodies[i].IsAsleep;
        if (Array.IndexOf(isLanternPhysicsActive, true) >= 0) SetAReminderToTestLanternsState();
        else ToggleAllLanternsToSolidState();
    }

    /// <summary>A hand may push a lantern without touching it.</summary>
    protected override void OnFrame()
    {
        for (int i = 0; i < allLanternRigidbodies.Length; i++)
            if (!isLanternPhysicsActive[i] && !allLanternRigidbodies[i].IsAsleep) Swings(i);
    }

    private void LanternEnterCollision(CollisionEvents lantern, Contact contact) => Swings(Array.IndexOf(allLanternsCollisionEvents, lantern));

    private void Swings(int lantern)
    {
        isLanternPhysicsActive[lantern] = true;
        // Only the first lantern to move starts the checks. Later ones just add their mark, so a
        // single chain of reminders runs however many swing.
        if (!areAnyLanternsPhysicsActive) LanternsBecamePhysicsActive();
    }

    private void ShowEach(bool isEach)
    {
        // The flag changes together with the renderers, so it tells which of the two displays is
        // on.
        areAnyLanternsPhysicsActive = isEach;
        foreach (var lantern in allLanternRenderers) lantern.Enabled = isEach;
        solidCombinedLanternMesh.Enabled = !isEach;
        if (optionalTurnOffWhenStill != null) optionalTurnOffWhenStill.Enabled = isEach;
    }
}

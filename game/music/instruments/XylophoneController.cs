/*
 * Lets mallets play the bars: a stick's collision finds the xylophone on the body it touched and
 * passes on the bar and the speed, and a bar that sounds also adds its label to the song being
 * played.
 */
using QuillfenVR;

/// <summary>A xylophone for mallets.</summary>
public class XylophoneController : Xylophone
{
    /// <returns>Whether it sounded.</returns>
    public bool HitByMallet(Collider bar, float speed)
    {
        // Null means an unknown bar or one hit too recently. Stopping here keeps a mallet's
        // bounces out of the song.
        if (Strike(bar, speed) is not { } label) return false;

        NoteHit(label);
        return true;
    }
}

/// <summary>Strikes xylophones.</summary>
public class XylophoneStickController : Component, IWorksAtTip, IWorksByTrigger
{
    [Authored] private CollisionEvents collisionEvents;
    [Authored] private Collider[] colliders = [];
    [Authored] private Transform head;

    public Ray Tip => new(head.Position, head.Forward);
    public bool Strikes => true;

    protected override void OnStarted()
    {
        if (colliders.Length == 0) colliders = [.. SceneObject.AllBelow<Collider>()];
        foreach (var collider in colliders) collider.ContactOffset = 0.001f;
    }

    protected override void OnEnabled() => collisionEvents.OnEnterCollision += CollisionEvents_OnEnterCollision;
    protected override void OnDisabled() => collisionEvents.OnEnterCollision -= CollisionEvents_OnEnterCollision;

    private void CollisionEvents_OnEnterCollision(CollisionEvents mallet, Contact contact)
    {
        // The order matters: HitByMallet makes the sound, so the bar is heard even if the mallet
        // has no WorldItem to report to.
        if (contact.Other.Body is { } body
            && body.TryGet<XylophoneController>(out var xylophone)
            && xylophone.HitByMallet(contact.Other, contact.RelativeVelocity.Length)
            && mallet.TryGet(out WorldItem item))
        {
            item.Report(WorldEvents.USED);
        }
    }
}

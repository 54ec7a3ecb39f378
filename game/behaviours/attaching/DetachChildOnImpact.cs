using QuillfenVR;

/// <summary>A hard knock shakes off all that hangs on one point, the next knock what hangs on the next.</summary>
public class DetachChildOnImpact : Component
{
    // Set in the template.
    [Authored] private AttachPoint[] pointsToDetachChildrenFrom = [];

    /// <summary>Newtons.</summary>
    [Authored] private float minForceNeededToDetach = 100f;

    /// <summary>Seconds.</summary>
    [Authored] private float minTimeBetweenDetaching = 1f;

    /// <summary>Where it all flies; without one, it drops.</summary>
    [Authored] private Transform targetPoint;

    /// <summary>Metres a second along the straight way: the slower, the higher the arc.</summary>
    [Authored] private float timeToReachTargetPoint = 1f;

    /// <summary>1 always hits.</summary>
    [Authored] private float shotAccuracy = 1f;

    // Any knock can be seen.
    [Authored] private ClipPlayer anim;
    [Authored] private AnimationClip clip;

    private float previousDetachTime = float.NegativeInfinity, previousAnimationPlayTime = float.NegativeInfinity;
    private int previousDetachIndex = -1;

    protected override void OnContactBegan(Contact contact)
    {
        if (!IsActive) return;

        bool isHard = contact.Impulse.Length / Time.UsualStep >= minForceNeededToDetach;
        if (isHard && Time.Now - previousDetachTime >= minTimeBetweenDetaching) DetachNext();
        if (anim == null || clip == null || Time.Now - previousAnimationPlayTime < clip.Length) return;

        anim.PlayForwards(clip);
        previousAnimationPlayTime = Time.Now;
    }

    private void DetachNext()
    {
        int count = pointsToDetachChildrenFrom.Length;
        for (int i = 1; i <= count; i++)
        {
            int index = (previousDetachIndex + i) % count;
            if (pointsToDetachChildrenFrom[index] is not { HasChildren: true, IsRefilling: false } point || point == null) continue;

            (previousDetachIndex, previousDetachTime) = (index, Time.Now);
            foreach (var child in point.Attachments.ToArray()) Launch(child.ChildItem);
            return;
        }
    }

    private void Launch(AttachItem item)
    {
        item.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
        if (targetPoint != null && item.Rigidbody.Alive is { } body)
            body.Velocity = PhysicalProjectilePathPlanner.CalculateProjectileShotVelocity(body, targetPoint.Position, timeToReachTargetPoint, shotAccuracy, out _, out _);
    }
}

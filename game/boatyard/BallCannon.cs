/*
 * Pulling the lever fires one ball along the muzzle. A ball lying in the mouth is detached and
 * used first; otherwise a copy is made and put in a queue, which limits how many copies are about.
 * Balls taken from the mouth are not queued again.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Shoots a ball whenever its lever is pulled: the one in its mouth, or else a new one. The oldest of these makes room.</summary>
public class BallCannon : Component
{
    private const float EyesAhead = 6f; // metres

    [Authored] private GrabbableHinge trigger;
    [Authored] private Transform muzzle;
    [Authored] private AttachPoint mouth;
    [Authored] private Body ball;

    /// <summary>Metres a second.</summary>
    [Authored] private float launchSpeed = 8f;
    [Authored] private int mostBalls = 6;
    [Authored] private OneShotEffect puff, vanish;
    [Authored] private SoundClip bang;

    private readonly Queue<Unclaimed> balls = new();

    protected override void OnEnabled() => trigger.OnHingeActivated += Shoot;
    protected override void OnDisabled() => trigger.OnHingeActivated -= Shoot;

    private void Shoot(GrabbableHinge lever)
    {
        // A lever that is put back by a restore must not fire.
        if (lever.IsBeingRestored) return;

        var shot = TakeLoaded() ?? MakeBall();
        shot.Velocity = muzzle.Forward * launchSpeed;

        OneShotEffectManager.Instance?.PlayEffect(puff, muzzle.Position, muzzle.Rotation);
        AudioManager.Instance?.Play(bang, muzzle.Position);
        // The point lies level with the muzzle: 6 metres off for a level barrel, but 3 for one
        // raised by 60 degrees, as only the flat part of its direction counts.
        DesktopPlayer.Show(muzzle.Position + (MathUtils.SetY(muzzle.Forward, 0f) * EyesAhead));
    }

    private Body TakeLoaded()
    {
        if (mouth.FirstAttachedItem.Alive is not { } loaded) return null;

        loaded.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        return loaded.GrabbableItem.Rigidbody;
    }

    private Body MakeBall()
    {
        var made = ball.Copy(muzzle.Position, muzzle.Rotation);
        balls.Enqueue(made.Add<Unclaimed>());
        // With a limit of 6, the seventh ball made removes the first.
        if (balls.Count > mostBalls) Remove(balls.Dequeue());
        return made;
    }

    private void Remove(Unclaimed old)
    {
        // A ball that has lost its mark since is spared, though it held its place in the queue
        // until now.
        if (!old) return;

        OneShotEffectManager.Instance?.PlayEffect(vanish, old.Transform.Position, mute: true);
        Destroy(old.SceneObject);
    }
}

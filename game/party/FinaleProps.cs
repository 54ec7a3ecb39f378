using QuillfenVR;

/// <summary>Brings the music of the finale, unless it is there.</summary>
public class FinaleMusicSpawner : Component
{
    [Authored] private BaseTemplateSpawner spawner;

    protected override void OnStarted()
    {
        if (FinaleMusicController.Instance == null) spawner.SpawnObject();
    }
}

/// <summary>Lets a clip switch particles on and off.</summary>
public class ControlParticleSystemInAnimation : Component
{
    [Authored] private ParticleSystem targetParticleSystem;

    public void PlayParticles() => targetParticleSystem.Play();
    public void StopParticles() => targetParticleSystem.Stop();
}

/// <summary>Lets a clip lead a body, which pushes aside what it meets.</summary>
public class FollowRigidbodyToggleInAnimation : Component
{
    [Authored] private Transform TransformToFollow;
    [Authored] private Body RigidbodyToMove;

    private bool currentlyFollowing;

    public void FollowTransform() => currentlyFollowing = true;
    public void StopFollowing() => currentlyFollowing = false;

    protected override void OnPhysicsStep()
    {
        if (currentlyFollowing) RigidbodyToMove.MoveTo(TransformToFollow.Position, TransformToFollow.Rotation);
    }
}

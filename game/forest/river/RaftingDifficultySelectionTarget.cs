/*
 * Turns a paddle's blow on a sign into a choice. A collision is passed on only while somebody
 * listens to OnHitByPaddle and the striking body is an item with the paddle's data. The sign then
 * disappears with sound and particles, and stays away until StandUp is called.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A sign that says how wild the ride will be. Hit it with the paddle to choose.</summary>
public class RaftingDifficultySelectionTarget : Component
{
    [Authored] private CollisionEvents collisionEvents;
    [Authored] private Text label;
    [Authored] private WorldItemData paddleData;
    [Authored] private ParticleSystem targetDestroyedParticleEffect;
    [Authored] private SoundClip targetDestroyedSoundEffect;
    [Authored] private SceneObject targetObject;

    /// <summary>While nobody listens, it stands whatever hits it.</summary>
    public event Action<RaftingDifficultySelectionTarget> OnHitByPaddle;

    public void StandUp() => targetObject.SetActive(true);
    public void SetLabel(string newLabel) => label.Value = newLabel;

    protected override void OnEnabled() => collisionEvents.OnEnterCollision += CollisionEvents_OnEnterCollision;
    protected override void OnDisabled() => collisionEvents.OnEnterCollision -= CollisionEvents_OnEnterCollision;

    private void CollisionEvents_OnEnterCollision(CollisionEvents source, Contact contact)
    {
        // A contact without a body, or with one that is no PhysicsItem, is ignored.
        if (OnHitByPaddle is null || contact.OtherBody?.Get<PhysicsItem>() is not { } item || item.WorldItem.Data != paddleData) return;

        // Listeners hear of it before the sign is hidden, so a StandUp called from within a
        // handler is undone by the next line.
        OnHitByPaddle(this);
        targetObject.SetActive(false);
        this.PlayHere(targetDestroyedSoundEffect);
        targetDestroyedParticleEffect.Play();
    }
}

/*
 * Swaps a can's normal model for the crushed one after a hard enough collision, and lets it fizz
 * when its cap comes off. Whether it is crushed is saved, and after loading Crush runs again to
 * restore the look without the sound.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;

/// <summary>A can that fizzes when it is opened, and is flat after a hard knock.</summary>
public class CanCrushController : PropertyItem
{
    [Authored] private SceneObject normalState, crushedState;
    [Authored] private SoundClip crushSound, Fizz;
    [Authored] private ParticleSystem FizzPart;
    [Authored] private CollisionEvents collisionEvents;

    /// <summary>Metres a second.</summary>
    [Authored] private float requiredCollisionMagnitude = 6f;
    [Authored] private AttachPoint capAttachPoint;
    [SaveAndLoad] private bool isCrushed;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        collisionEvents.OnEnterCollision += Collided;
        capAttachPoint.OnChildDetached += Opened;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        collisionEvents.OnEnterCollision -= Collided;
        capAttachPoint.OnChildDetached -= Opened;
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // Force is needed because isCrushed is already true here, and Crush would otherwise return
        // at once.
        if (isCrushed) Crush(force: true);
    }

    private void Collided(CollisionEvents events, Contact contact)
    {
        // The speed is relative, so a thing that hits a resting can counts too. With the default
        // of 6, a knock at 5.9 does nothing and one at 6 crushes it.
        if (contact.RelativeVelocity.Length >= requiredCollisionMagnitude) Crush(force: false);
    }

    /// <param name="force">Only shows what has happened before.</param>
    public void Crush(bool force)
    {
        if (isCrushed && !force) return;

        isCrushed = true;
        normalState.SetActive(false);
        crushedState.SetActive(true);
        if (!force) this.PlayHere(crushSound);
        StateChanged();
    }

    private void Opened(AttachPoint point, Attachment attachment)
    {
        // A cap that comes off because it is being destroyed doesn't count as opening the can.
        if (attachment.ChildItem.IsBeingDestroyed) return;

        FizzPart.Play();
        this.PlayHere(Fizz);
    }
}

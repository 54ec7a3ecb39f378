/*
 * Plays a note and a short swelling when something hits one of the chosen colliders or a hand
 * enters the trigger. Both ways lead through Sing, which holds the shared cooldown; only contacts
 * count for the achievement.
 */
using QuillfenVR;

/// <summary>Throws back what lands on it, and sings its note.</summary>
public class MushroomBounce : Component
{
    [Authored] private List<Collider> bounceColliders = [];
    [Authored] private Transform bounceTweenRoot;
    [Authored] private float bounceTweenTime = 0.2f, bounceMaxScale = 1.1f, bounceSFXVolume = 0.6f, bounceSFXCooldown = 0.3f;
    [Authored] private PlayNoteInPitch notePlayer;

    private float lastBounceSFX = float.NegativeInfinity;
    private int noteNumber;

    public void Setup(int tone) => noteNumber = tone;

    protected override void OnContactBegan(Contact contact)
    {
        // The collider is checked first, so a hit on another part doesn't use up the cooldown.
        // Without contact points the note sounds at the mushroom itself.
        if (bounceColliders.Contains(contact.Own) && Sing(contact.Points.Length > 0 ? contact.Points[0].Position : Transform.Position))
            MushroomAchievementTracker.MushroomBounced();
    }

    /// <summary>Hands tap it.</summary>
    protected override void OnTriggerEntered(Collider other)
    {
        if (BodyPartItem.IsHand(other)) Sing(other.Transform.Position);
    }

    private bool Sing(Vector3 place)
    {
        // With a cooldown of 0.3, a note at second 10 keeps the mushroom silent through 10.3.
        if (Time.Now <= lastBounceSFX + bounceSFXCooldown) return false;

        lastBounceSFX = Time.Now;
        bounceTweenRoot.StopTweens();
        bounceTweenRoot.LocalScale = Vector3.One;
        bounceTweenRoot.ScaleTo(bounceMaxScale, bounceTweenTime * 0.5f).Ease(Easing.CubicOut).Repeat(2, pingPong: true);
        notePlayer.PlayNote(noteNumber, place, bounceSFXVolume);
        return true;
    }
}

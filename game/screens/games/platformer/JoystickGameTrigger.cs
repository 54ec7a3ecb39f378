/// <summary>Something in the small world that the character runs into.</summary>
public abstract class JoystickGameTrigger : Component
{
    private Collider2D zone;

    protected override void OnCreated() => zone = Get<Collider2D>();
    protected override void OnEnabled() => zone.OnEntered += Touch;
    protected override void OnDisabled() => zone.OnEntered -= Touch;

    protected abstract void Meet(JoystickGameCharacter character);

    private void Touch(Collider2D other)
    {
        // Goes through the collider's body: one without a body, or whose body carries no
        // character, is passed over, so Meet does not have to check for null.
        if (other.Body is { } body && body.Get<JoystickGameCharacter>() is { } character) Meet(character);
    }
}

/// <summary>Once hit, it never comes to rest again.</summary>
public class WakeUpForeverOnHit : Component
{
    [Authored] private Body hitRigidbody;

    protected override void OnContactBegan(Contact contact)
    {
        hitRigidbody.SleepThreshold = 0f;
        Destroy(this);
    }
}

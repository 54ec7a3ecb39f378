using System.Collections;
using QuillfenVR;

/// <summary>Needed where it is: it may be put anywhere, but knocked off its table, it is back there after a while, whoever did it.</summary>
public class ComesUp : Component
{
    private const float SecondsBetweenLooks = 4f;
    private const float Deepest = 0.4f, Farthest = 3f; // metres: who has carried it farther has taken it along

    private static readonly Collider[] There = new Collider[8];

    [Authored] private OneShotEffect effect;

    private PickupableItem item;
    private Vector3 place;
    private Quaternion turn;

    protected override void OnCreated() => (item, place, turn) = (Get<PickupableItem>(), Transform.Position, Transform.Rotation);
    protected override void OnEnabled() => Start(Watch());

    private IEnumerator Watch()
    {
        while (true)
        {
            yield return Wait.Seconds(SecondsBetweenLooks);
            if (!IsMissed || IsPlaceTaken) continue;

            if (effect != null) OneShotEffectManager.Instance.PlayEffect(effect, place, turn);
            item.Rigidbody.Halt();
            item.Rigidbody.SetPose(place, turn);
        }
    }

    /// <summary>Who hangs it up, or stows it, keeps it.</summary>
    private bool IsMissed =>
        !item.IsCurrInHand && item.Rigidbody != null && place.y - Transform.Position.y > Deepest && Vector3.Distance(Transform.Position, place) < Farthest;

    private bool IsPlaceTaken
    {
        get
        {
            var bounds = item.PhysicsItem.LocalBounds;
            int count = Physics.OverlapBox(place + (turn * bounds.center), bounds.extents, turn, There);
            for (int i = 0; i < count; i++)
                if (There[i].Body is { IsKinematic: false }) return true;
            return false;
        }
    }
}

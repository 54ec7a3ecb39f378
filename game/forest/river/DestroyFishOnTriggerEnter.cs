/// <summary>Fish end here, where nobody should see them: whoever swims in is gone.</summary>
public class DestroyFishOnTriggerEnter : Component
{
    protected override void OnTriggerEntered(Collider other)
    {
        if (other.Body is { } body && body.TryGet(out FishController _)) Destroy(body.SceneObject);
    }
}

/// <summary>Hovers over what it belongs to, however that is turned.</summary>
public class StaysAbove : Component
{
    [Authored] private float height = 0.1f; // metres

    protected override void OnLateFrame() => Transform.Position = Transform.Parent.Position + (Vector3.Up * height);
}

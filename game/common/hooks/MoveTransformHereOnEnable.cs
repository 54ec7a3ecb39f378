/// <summary>Brings another object here each time that it is enabled.</summary>
public class MoveTransformHereOnEnable : Component
{
    [Authored] private Transform target;

    protected override void OnEnabled() => target.Position = Transform.Position;
}

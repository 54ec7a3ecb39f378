/// <summary>A host's hand carries things level, however he moves it: a glass doesn't run out. What is painted on them looks where he does.</summary>
public class LevelPalm : Component
{
    private Transform host;

    protected override void OnCreated() => host = GetAbove<Bot>().Transform;

    protected override void OnLateFrame() => Transform.Rotation = Quaternion.LookRotation(Vector3.Up, -host.Forward);
}

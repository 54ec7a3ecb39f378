/// <summary>A host's hand carries things level, however he moves it: a glass doesn't run out.</summary>
public class LevelPalm : Component
{
    private Quaternion own;

    protected override void OnCreated() => own = Transform.LocalRotation;

    protected override void OnLateFrame()
    {
        Transform.LocalRotation = own;
        Transform.Rotation = Quaternion.FromTo(Transform.Forward, Vector3.Up) * Transform.Rotation;
    }
}

/// <summary>Only there when a trailer is filmed.</summary>
public class TrailerBuildOnly : Component
{
    protected override void OnCreated() => SceneObject.SetActive(false);
}

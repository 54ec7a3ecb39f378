/// <summary>Lays something over all that a camera draws while it is active: grain, a vignette, old colours.</summary>
public class PictureEffect : Component
{
    [Authored] private Camera seenBy;
    [Authored] private Material material;

    private readonly CommandList cover = new("Picture effect");

    protected override void OnCreated() => cover.Cover(material);
    protected override void OnEnabled() => seenBy.AddCommands(CameraMoment.AfterAll, cover);
    protected override void OnDisabled() => seenBy.RemoveCommands(CameraMoment.AfterAll, cover);
}

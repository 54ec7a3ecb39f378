/// <summary>Lets those switch an animation who can only switch this.</summary>
[Needs(typeof(ClipPlayer)), OnePerObject]
public class AnimDisabler : Component
{
    protected override void OnEnabled() => Get<ClipPlayer>().Enabled = true;
    protected override void OnDisabled() => Get<ClipPlayer>().Enabled = false;
}

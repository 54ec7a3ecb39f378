/// <summary>Tells whoever goes through all templates for the encyclopedia to leave this one out, or
/// to take another in its place. The game itself never asks.</summary>
public class EncyclopediaItemSweepHandler : Component
{
    public enum SweepBehaviour { Exclude, Redirect }

    [Authored] private SweepBehaviour behaviour;
    [Authored] private SceneObject redirectedPrefab;

    public SweepBehaviour Behaviour => behaviour;

    /// <summary>Stands for this one, if it is redirected.</summary>
    public SceneObject RedirectedPrefab => redirectedPrefab;
}

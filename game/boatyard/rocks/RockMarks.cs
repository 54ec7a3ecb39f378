/// <summary>Shows where a hammer struck a rock face. The oldest mark goes first.</summary>
[Needs(typeof(RockInteractable))]
public class RockMarks : Component
{
    private const int Most = 14;

    /// <summary>Metres: what one sees of a rock is a little rounder than what one feels.</summary>
    private const float OffTheFace = 0.012f;

    [Authored] private SpriteRenderer mark;

    private readonly List<SpriteRenderer> marks = [];
    private int next;

    protected override void OnEnabled() => Get<RockInteractable>().onHitRockUpdate += Show;
    protected override void OnDisabled() => Get<RockInteractable>().onHitRockUpdate -= Show;

    private void Show(RockInteractableHit hit)
    {
        if (marks.Count < Most) marks.Add(mark.Copy(Transform));
        var shown = marks[next];
        next = (next + 1) % Most;
        (shown.Sprite, shown.Color) = (hit.interactionSprite, hit.interactionColor);
        shown.Transform.SetPose(hit.place + (hit.normal * OffTheFace), Quaternion.LookRotation(-hit.normal) * Quaternion.AngleAxis(SharedRandom.Range(0f, 360f), Vector3.Forward));
        shown.Transform.LocalScale = Vector3.One * hit.interactionSize;
        shown.SceneObject.SetActive(true);
    }
}

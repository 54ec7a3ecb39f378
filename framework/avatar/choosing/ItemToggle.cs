/*
 * Listens to HandPointer while enabled and, when a click meets a collider below it, puts its parts
 * on the avatar, marks itself and raises OnActivated. ItemToggleGroup answers that event by
 * unmarking the other toggles, and may also call TurnToggleOn itself.
 */
namespace QuillfenVR;

/// <summary>Who points at it and clicks wears its parts.</summary>
public class ItemToggle : Component, ITakesClicks
{
    private const float PopScale = 1.2f, PopSeconds = 0.1f;

    /// <summary>Marks the toggle that is on.</summary>
    [Authored] private SceneObject selectionFillObject;
    [Authored] private AvatarPartData[] partsToToggle = [];

    private Collider[] surfaces;

    public event Action<ItemToggle> OnActivated = delegate { };

    public SceneObject SelectionFillObject => selectionFillObject;
    /// <summary>
    /// An empty list of parts counts as worn.
    /// </summary>
    public bool IsWorn => Array.TrueForAll(partsToToggle, static p => Avatar.CustomizationData.Wears(p));

    internal static PlayerAvatarController Avatar => Rig.Head.Avatar;

    protected override void OnCreated() => surfaces = [.. AllBelow<Collider>()];
    protected override void OnEnabled() => HandPointer.Instance.Clicked += Click;

    protected override void OnDisabled() => HandPointer.Instance?.Clicked -= Click;

    private void Click(RayHit hit)
    {
        if (surfaces.Contains(hit.Collider) && !selectionFillObject.ActiveSelf) TurnToggleOn();
    }

    public void TurnToggleOn()
    {
        foreach (var part in partsToToggle) Avatar.ChangePart(part, destroyOldPart: true, saveChange: true);
        selectionFillObject.SetActive(true);
        // A pop cut short would leave the scale between 1 and 1.2, and the next would swing from
        // there.
        Transform.StopTweens();
        Transform.LocalScale = Vector3.One;
        Transform.ScaleTo(PopScale, PopSeconds).Repeat(2, pingPong: true);
        OnActivated(this);
    }
}

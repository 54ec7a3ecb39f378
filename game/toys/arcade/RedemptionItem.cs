/// <summary>A prize on show, with what it costs.</summary>
public class RedemptionItem : Component
{
    [Authored] private Text costText;
    [Authored] private MeshRenderer selectionRenderer;
    [Authored] private SpriteRenderer icon;
    [Authored] private SceneObject prize;
    [Authored] private int cost = 100;
    [Authored] private Material selectionOn, selectionOff;

    private bool isSelected;

    public int Cost => cost;
    public Sprite Icon => icon.Sprite;

    /// <summary>The template of what one gets.</summary>
    public SceneObject Prize => prize;

    public bool IsSelected
    {
        get => isSelected;
        set
        {
            isSelected = value;
            selectionRenderer.SharedMaterial = value ? selectionOn : selectionOff;
        }
    }

    protected override void OnCreated()
    {
        // The label is written only here, so a cost that changed later would still show its old
        // figure.
        costText.Value = cost.ToString();
        // Going through the setter puts the unselected material on the renderer, which the field's
        // own default of false would not do.
        IsSelected = false;
    }
}

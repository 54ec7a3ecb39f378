namespace QuillfenVR;

/// <summary>Colours hair. Its materials are its own, so that a hat can press them flat.</summary>
public class AvatarHairColorer : AvatarPartColorer
{
    [Authored] private Renderer[] hairRenderers = [];

    /// <summary>Among the materials of all renderers.</summary>
    [Authored] private int primaryMaterialIndex;

    /// <summary>Off, ribbons and dyed strands keep a colour of their own.</summary>
    [Authored] private bool colorAllMaterials = true;

    private Material[] clonedMaterials;
    private bool isAssigningPrimaryColor = true;

    public Material[] ClonedMaterials => clonedMaterials ??= [.. hairRenderers.SelectMany(static r => r.Materials)];
    public bool ColorAllMaterials => colorAllMaterials;

    /// <summary>Which of the two colours comes next.</summary>
    public void SetIsAssigningPrimaryColor(bool isPrimary) => isAssigningPrimaryColor = isPrimary;

    protected override void OnDisabled() => Finish();

    public override void SetPartColors(AvatarColorPaletteData avatarPartColors, float duration)
    {
        Finish();
        Begin();
        if (avatarPartColors is not AvatarHairColorPaletteData hair)
        {
            RefuseKind();
            return;
        }
        for (int i = 0; i < ClonedMaterials.Length; i++)
            if (colorAllMaterials || i == primaryMaterialIndex == isAssigningPrimaryColor) SetHair(ClonedMaterials[i], hair);
        Apply(duration);
    }
}

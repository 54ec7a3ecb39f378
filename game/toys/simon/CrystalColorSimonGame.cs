/*
 * Narrows the pattern game of its base class: the right stone counts only when hit with a crystal
 * of its color. The initer passes that color to the copy's Setup. On start the target writes it to
 * its own CrystalColorItem, which the game compares with the item's.
 */
using QuillfenVR;

/// <summary>Each stone wants to be hit with a crystal of its own color.</summary>
public class CrystalColorSimonGame : SimpleSimonGame
{
    [Authored] private ClipPlayer pedestalAnimation;
    [Authored] private AnimationClip completePedestalClip;

    protected override bool IsHitItemValid(SimonTarget target, WorldItem item) => CrystalColorItem.DoColorsMatch(target.WorldItem, item);

    protected override void CompleteGame()
    {
        base.CompleteGame();
        pedestalAnimation.Clip = completePedestalClip;
        pedestalAnimation.Play();
    }
}

public class CrystalColorSimonTarget : SimonTarget
{
    [Authored] private CrystalColor crystalColor;

    public override void Setup(Color flash, object extra)
    {
        base.Setup(flash, extra);
        // Unboxing throws on null, so extra has to be a CrystalColor here.
        crystalColor = (CrystalColor)extra;
    }

    protected override void OnStarted() => WorldItem.GetPropertyItem<CrystalColorItem>().SetColor(crystalColor, null);
}

public class CrystalColorSimonTargetPrefabIniter : SimonTargetPrefabIniter
{
    [Authored] private CrystalColor crystalColor;

    protected override void Init(SimonTarget copy) => copy.Setup(flashColor, crystalColor);
}

/*
 * Breeds a new shell from the two on its attach points when the button is pushed. Pushed checks
 * the cooldown and both attach points, then hands the parents' looks to Breed, which spawns the
 * child, draws its shine, colours and pattern, and has the style updated last. A refused push
 * plays the failure effect at whatever caused the refusal. Each push also flashes the button,
 * which fades back to the tint read in OnEnabled.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>Two shells lie on it, and a push makes a third that takes after both.</summary>
public class CrabCreatorController : Component
{
    /// <summary>
    /// SameColor is compared with a squared distance, so colours count as equal when they lie less
    /// than about 0.00001 apart.
    /// </summary>
    private const float InheritedShine = 0.5f, SameColor = 1e-10f;

    [Authored] private PushableButton button;
    [Authored] private MeshRenderer buttonMesh;
    [Authored] private Transform spawnPoint;
    [Authored] private AttachPoint attachA, attachB;
    [Authored] private SceneObject crabShellPrefab;
    [Authored] private OneShotEffect failure1FX;

    /// <summary>Seconds.</summary>
    [Authored] private int cooldown = 3;

    // Shares of 1.
    [Authored] private float baseShinyChance = 0.1f, shinyParentShinyBonus = 0.3f;
    [Authored] private float patternedParentInheritChance = 0.5f, solidsBecomeGradientChance = 0.5f, lerpTwoColorsChance = 0.3f;

    private float cooldownTimer;
    private Color baseColor;
    private Routine colorAnimation;

    protected override void OnEnabled()
    {
        button.OnButtonPushed += Pushed;
        baseColor = buttonMesh.Tint;
    }

    protected override void OnDisabled()
    {
        button.OnButtonPushed -= Pushed;
        // Without this, a fade cut short would leave a reddish tint for the next OnEnabled to read
        // as the base colour.
        buttonMesh.Tint = baseColor;
    }

    protected override void OnFrame()
    {
        if (cooldownTimer > 0f) cooldownTimer -= Time.Delta;
    }

    private void Pushed(PushableButton button)
    {
        FadeMeshColor(buttonMesh, Color.Red, cooldown);
        // The first cause found is the one shown: cooldown, then A, then B. A refused push leaves
        // the timer as it is; only a birth sets it.
        if (cooldownTimer > 0f) Fail(button.Transform);
        else if (!attachA.HasChildren) Fail(attachA.Transform);
        else if (!attachB.HasChildren) Fail(attachB.Transform);
        else
        {
            Breed(LooksOf(attachA), LooksOf(attachB));
            cooldownTimer = cooldown;
        }
    }

    private static ColorableGradientItem LooksOf(AttachPoint parent) => parent.FirstAttachedItem.Get<ColorableGradientItem>();
    private void Fail(Transform cause) => OneShotEffectManager.Instance.PlayEffect(failure1FX, cause.Position, cause.Rotation);

    private void Breed(ColorableGradientItem a, ColorableGradientItem b)
    {
        var child = SpawnUtils.SpawnFromTemplate(crabShellPrefab, spawnPoint.Position, Quaternion.Identity, this.GetTransientSceneRoot()).Get<ColorableGradientItem>();
        // With the defaults the chance is 0.1 for two dull parents, 0.4 if one shines and 0.7 if
        // both do.
        float shinyChance = baseShinyChance + (a.Iridescence > 0f ? shinyParentShinyBonus : 0f) + (b.Iridescence > 0f ? shinyParentShinyBonus : 0f);
        if (shinyChance > SharedRandom.Value) child.Iridescence = InheritedShine;

        // One gradient parent is enough to mix end by end, A with A and B with B. Two solids give
        // either a gradient between their colours, its direction drawn by chance, or a solid
        // child.
        if (!IsSolid(a) || !IsSolid(b)) (child.ColorA, child.ColorB) = (GenerateChildColor(a.ColorA, b.ColorA), GenerateChildColor(a.ColorB, b.ColorB));
        else if (SharedRandom.Value < solidsBecomeGradientChance) (child.ColorA, child.ColorB) = IsHeads() ? (a.ColorA, b.ColorA) : (b.ColorA, a.ColorA);
        else child.ColorA = child.ColorB = GenerateChildColor(a.ColorA, b.ColorA);

        // Each parent draws, whatever the other has drawn.
        if (Passes(a) | Passes(b))
        {
            // One success is enough, so two patterned parents at 0.5 each pass on a pattern in
            // 0.75 of births. Whose pattern it is gets drawn separately, so it may come from the
            // parent whose own draw failed.
            bool haveBoth = a.Pattern != 0 && b.Pattern != 0;
            child.Pattern = (haveBoth ? IsHeads() : a.Pattern != 0) ? a.Pattern : b.Pattern;
            child.PatternColor = haveBoth ? GenerateChildColor(a.PatternColor, b.PatternColor) : a.Pattern != 0 ? a.PatternColor : b.PatternColor;
        }
        child.UpdateStyleNow();
    }

    private bool Passes(ColorableGradientItem parent) => parent.Pattern != 0 && SharedRandom.Value <= patternedParentInheritChance;
    private static bool IsHeads() => SharedRandom.Value < 0.5f;

    private static bool IsSolid(ColorableGradientItem shell)
    {
        var (a, b) = (shell.ColorA, shell.ColorB);
        return new Vector4(a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a).LengthSquared < SameColor;
    }

    /// <summary>One of the two, or their mean.</summary>
    public Color GenerateChildColor(Color x, Color y) => SharedRandom.Value <= lerpTwoColorsChance ? Color.Lerp(x, y, 0.5f) : IsHeads() ? x : y;

    public void FadeMeshColor(MeshRenderer mesh, Color flash, float duration)
    {
        // Two fades running at once would both write the tint in each frame.
        colorAnimation?.Stop();
        colorAnimation = Start(Fade(mesh, flash, duration));
    }

    private IEnumerator Fade(MeshRenderer mesh, Color flash, float duration)
    {
        yield return Wait.Over(duration, t => mesh.Tint = Color.Lerp(flash, baseColor, t));
    }
}

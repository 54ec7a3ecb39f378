/// <summary>What of a bot takes on the colours and pictures of a costume: its face, the glow before that, and the shell.</summary>
public class BotSkin
{
    private static readonly PropertyName GlowTop = "_Color", GlowBottom = "_Color2", GlowGradient = "_GradientST";

    private readonly BotFaceController face;
    private readonly Renderer body, glow;
    private readonly Material bodyDefaultMaterial;
    /// <summary>
    /// Both blocks are kept and refilled, so a value stays in them until it is overwritten or
    /// cleared.
    /// </summary>
    private readonly PropertyBlock chassisPropertyBlock = new(), screenGlowPropertyBlock = new();

    /// <summary>Any of them may be missing.</summary>
    public BotSkin(BotFaceController face, Renderer body, Renderer glow)
    {
        (this.face, this.body, this.glow) = (face, body, glow);
        // Remembered before a costume touches the shell, because TakeOff and PutOnBody go back to
        // it. It stays null without a body, and neither then reads it.
        if (body != null) bodyDefaultMaterial = body.SharedMaterial != null ? body.SharedMaterial : Material.Plain;
    }

    public void PutOn(BotCostumeData costume)
    {
        if (face != null)
        {
            face.SetScreenTexture(costume.ScreenMainTextureOverride);
            face.SetDetailTexture(costume.ScreenDetailTextureOverride);
            face.SetScrollSpeed(costume.ScreenBGScrollSpeed);
        }
        SetFaceColor(costume.TopScreenColor, costume.BottomScreenColor);
        if (body != null) PutOnBody(costume);
        // Must follow PutOnBody, which decides the material that the face is given here.
        if (body != null && face != null) face.SetShell(body.SharedMaterial);
        // SetFaceColor has only filled this block; the glow takes colours and gradient together in
        // the call below.
        screenGlowPropertyBlock.SetVector(GlowGradient, costume.GetGlowGradientST());
        if (glow != null) glow.SetPropertyBlock(screenGlowPropertyBlock);
    }

    /// <summary>The shell is plain again; the face keeps its colours until the next costume.</summary>
    public void TakeOff()
    {
        if (body == null) return;

        body.SharedMaterial = bodyDefaultMaterial;
        // Scale 1 and offset 0 replace the UVs of a costume with its own material, which would
        // otherwise stay in the block.
        chassisPropertyBlock.SetVector(PropertyName.MainTextureArea, new Vector4(1f, 1f, 0f, 0f));
        body.SetPropertyBlock(chassisPropertyBlock);
        body.Enabled = true;
    }

    public void SetFaceColor(Color top, Color bottom)
    {
        if (face != null) face.SetColors(top, bottom);
        screenGlowPropertyBlock.SetColor(GlowTop, top);
        screenGlowPropertyBlock.SetColor(GlowBottom, bottom);
    }

    private void PutOnBody(BotCostumeData costume)
    {
        body.Enabled = !costume.HideDefaultBodyMesh;
        if (costume is { ChassisTextureOverrideMode: BotChassisTextureOverrideMode.ChangeMaterial, ChassisMaterialOverride: not null })
        {
            body.SharedMaterial = costume.ChassisMaterialOverride;
            chassisPropertyBlock.SetVector(PropertyName.MainTextureArea, costume.ChassisMaterialOverrideUVs);
            body.SetPropertyBlock(chassisPropertyBlock);
            // Going on would put the default material back over the costume's.
            return;
        }
        body.SharedMaterial = bodyDefaultMaterial;
        if (costume.ChassisTextureOverrideMode == BotChassisTextureOverrideMode.ChangeMaterial)
        {
            // No material was given, so the default one shows without UVs left by an earlier
            // costume. A main texture is ignored in this mode.
            chassisPropertyBlock.Clear();
            body.SetPropertyBlock(chassisPropertyBlock);
        }
        else if (costume.MainTextureOverride != null)
        {
            body.Material.MainTexture = costume.MainTextureOverride;
            // Counted from the default, not from the current value, so dressing again doesn't add
            // up: a default of 2000 gives 2001 each time.
            body.Material.RenderQueue = bodyDefaultMaterial.RenderQueue + 1;
        }
    }
}

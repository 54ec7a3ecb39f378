using QuillfenVR;

/// <summary>A coloured ball that breaks into glitter.</summary>
public class GlitterBomb : Component
{
    [Authored] private BreakableItem breakableItem;
    [Authored] private ColorableItem colorableItem;

    /// <param name="breakTemplates">What it breaks into; null for its own.</param>
    /// <param name="breakSounds">Null for its own.</param>
    public void Setup(Color color, SceneObject[] breakTemplates, SoundClip[] breakSounds)
    {
        colorableItem.SetDefaultColor(color);
        if (breakTemplates is not null) breakableItem.SetTemplatesToSpawnOnBreak(breakTemplates);
        if (breakSounds is not null) breakableItem.SetBreakSoundEffects(breakSounds);
    }
}

/// <summary>Says what one kind of glitter bomb has of its own.</summary>
public class GlitterBombPrefabIniter : ComponentTemplateIniter<GlitterBomb>
{
    [Authored] private Color initialColor = Color.White;
    [Authored] private SceneObject[] shatterObjects;

    protected override void Init(GlitterBomb copy) => copy.Setup(initialColor, shatterObjects, breakSounds: null);
}

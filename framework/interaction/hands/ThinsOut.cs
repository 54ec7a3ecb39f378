namespace QuillfenVR;

/// <summary>A part of the player's own body that thins out while it would lie before what the player looks at.</summary>
public abstract class ThinsOut : Component
{
    private const float SecondsToThin = 0.25f;

    private static readonly PropertyName Thin = new("_Thin");

    [Authored] protected Renderer look;
    [Authored] private Shader thinShader;

    private Shader wholeShader;

    public bool IsThin { get; set; }

    /// <summary>How much of it is gone: 0 is none, 1 all.</summary>
    public float Thinness { get; private set; }

    /// <summary>It isn't to be seen, whatever the player looks at.</summary>
    protected virtual bool IsOutOfPlace => false;

    protected override void OnCreated() => wholeShader = look.SharedMaterial.Shader;

    protected override void OnLateFrame()
    {
        float wanted = IsThin || IsOutOfPlace ? 1f : 0f;
        if (Thinness == wanted) return;

        Thinness = Maths.MoveTowards(Thinness, wanted, Time.Delta / SecondsToThin);
        var material = look.Material;
        var shader = Thinness > 0f ? thinShader : wholeShader;
        if (material.Shader != shader) material.Shader = shader;
        material.SetFloat(Thin, Thinness);
    }
}

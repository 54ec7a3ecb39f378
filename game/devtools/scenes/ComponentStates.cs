using System.Text.Json.Serialization;

namespace QuillfenVR.RuntimeSceneSerialization;

/// <summary>What is written of a component. The field names are those in the text.</summary>
public abstract class ComponentState<T> where T : Component
{
    [JsonPropertyOrder(-2)] public long GameObjectIdentifier;
    [JsonPropertyOrder(-1)] public bool IsEnabled;

    public virtual void Retrieve(T component)
    {
        GameObjectIdentifier = GameObjectDatabase.GetIdentifier(component.SceneObject);
        IsEnabled = component.Enabled;
    }

    /// <param name="assets">Of the scene that it was taken from; may be null.</param>
    public virtual void Apply(T component, SceneAssetList assets) => component.Enabled = IsEnabled;
}

public sealed class CameraState : ComponentState<Camera>
{
    private const int BothEyes = 3;

    /// <summary>1 for the sky, 2 for a colour, 3 to draw over what is there, 4 for nothing at all.</summary>
    public int ClearFlags;
    public Color BackgroundColor;
    public int CullingMask;
    public float FieldOfView, NearClipPlane, FarClipPlane, Depth;

    /// <summary>It drew a picture instead of the player's view. Rebuilt, it doesn't.</summary>
    public bool HasTargetTexture;
    public int TargetEye = BothEyes;

    public override void Retrieve(Camera component)
    {
        base.Retrieve(component);
        (ClearFlags, BackgroundColor, CullingMask) = ((int)component.Clear + 1, component.ClearColor, component.Layers);
        (FieldOfView, NearClipPlane, FarClipPlane, Depth) = (component.FieldOfView, component.Near, component.Far, component.Order);
        HasTargetTexture = component.Target != null;
    }

    public override void Apply(Camera component, SceneAssetList assets)
    {
        base.Apply(component, assets);
        (component.Clear, component.ClearColor, component.Layers) = ((ClearMode)(ClearFlags - 1), BackgroundColor, CullingMask);
        (component.FieldOfView, component.Near, component.Far, component.Order) = (FieldOfView, NearClipPlane, FarClipPlane, (int)Depth);
    }
}

public sealed class LightState : ComponentState<Light>
{
    private static readonly LightKind[] Kinds = [LightKind.Spot, LightKind.Sun, LightKind.Point];

    /// <summary>0 for a spot, 1 for a sun, 2 for a lamp.</summary>
    public int Type;
    public Color Color;
    public float Intensity, IndirectMultiplier = 1f;

    /// <summary>0 for none, 2 for soft ones.</summary>
    public int Shadows;

    public override void Retrieve(Light component)
    {
        base.Retrieve(component);
        (Type, Color, Intensity) = (Array.IndexOf(Kinds, component.Kind), component.Color, component.Intensity);
        Shadows = component.Shadows == ShadowMode.Off ? 0 : 2;
    }

    public override void Apply(Light component, SceneAssetList assets)
    {
        base.Apply(component, assets);
        (component.Kind, component.Color, component.Intensity) = (Kinds[Math.Clamp(Type, 0, Kinds.Length - 1)], Color, Intensity);
        component.Shadows = Shadows == 0 ? ShadowMode.Off : ShadowMode.On;
    }
}

public sealed class MeshFilterState : ComponentState<MeshRenderer>
{
    public string MeshName = "";

    public override void Retrieve(MeshRenderer component)
    {
        base.Retrieve(component);
        MeshName = component.Mesh is { } mesh ? mesh.Name : "";
    }

    public override void Apply(MeshRenderer component, SceneAssetList assets)
    {
        if (!string.IsNullOrEmpty(MeshName))
            component.Mesh = assets?.MeshForGameObject(component.SceneObject) ?? BuiltinResources.GetMesh(MeshName) ?? Assets.Load<Mesh>(MeshName);
    }
}

public sealed class MeshRendererState : ComponentState<MeshRenderer>
{
    public string MaterialName = "";

    /// <summary>0 for none, 1 for the usual ones, 2 from both sides, 3 for nothing but a shadow.</summary>
    public int ShadowCastingMode;
    public bool ReceiveShadows = true;
    public int SubMeshStartIndex;

    public override void Retrieve(MeshRenderer component)
    {
        base.Retrieve(component);
        MaterialName = component.SharedMaterial is { } material ? material.Name : "";
        ShadowCastingMode = (int)component.Shadows;
    }

    public override void Apply(MeshRenderer component, SceneAssetList assets)
    {
        base.Apply(component, assets);
        component.Shadows = (ShadowMode)ShadowCastingMode;
        if (!string.IsNullOrEmpty(MaterialName))
            component.SharedMaterial = assets?.MaterialForGameObject(component.SceneObject) ?? BuiltinResources.GetMaterial(MaterialName) ?? Assets.Load<Material>(MaterialName);
    }
}

/// <summary>Rebuilt, it gives off nothing.</summary>
public sealed class ParticleSystemState : ComponentState<ParticleSystem>
{
    public override void Apply(ParticleSystem component, SceneAssetList assets)
    {
        base.Apply(component, assets);
        component.IsEmissionOn = false;
    }
}

namespace QuillfenVR.RuntimeSceneSerialization;

public enum PrimitiveType { Sphere, Capsule, Cylinder, Cube, Plane, Quad }

/// <summary>The plain shapes that every scene may wear, and what they are made of, by their names.</summary>
public static class BuiltinResources
{
    private static readonly Dictionary<string, Mesh> nameToMesh = [];
    private static readonly Dictionary<string, Material> nameToMaterial = [];

    public static Mesh GetMesh(PrimitiveType kind) => GetMesh(kind.ToString());

    public static Mesh GetMesh(string name)
    {
        Fill();
        return nameToMesh.GetValueOrDefault(name);
    }

    public static Material GetMaterial(string name)
    {
        Fill();
        return nameToMaterial.GetValueOrDefault(name);
    }

    private static void Fill()
    {
        if (nameToMesh.Count > 0) return;

        foreach (string name in Enum.GetNames<PrimitiveType>())
        {
            var shape = new SceneObject(name).Add<MeshRenderer>();
            shape.Mesh = nameToMesh[name] = Assets.Load<Mesh>(name);
            if (shape.SharedMaterial is { } material) nameToMaterial[material.Name] = material;
            EngineObject.DestroyNow(shape.SceneObject);
        }
    }
}

/// <summary>A mesh that a renderer gets later.</summary>
public class DeferredMeshLoad : Component
{
    [Authored] public string MeshName;
    [Authored] public MeshRenderer MeshFilter;
}

/// <summary>A material that a renderer gets later.</summary>
public class DeferredMaterialLoad : Component
{
    [Authored] public string MaterialName;
    [Authored] public MeshRenderer MeshRenderer;
}

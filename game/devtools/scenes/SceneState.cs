/*
 * Holds the data that SceneSerializer writes and reads: one flat list of objects and one list per
 * kind of component state. The tree isn't nested but follows from each object's ParentIdentifier.
 * GameObjectState.Of reads a living object, and Build makes a new one and enters it in
 * GameObjectDatabase.
 */
namespace QuillfenVR.RuntimeSceneSerialization;

/// <summary>What can be seen of a scene. The field names are those in the text.</summary>
public sealed class SceneState
{
    public string SceneName = "";

    /// <summary>1: from above, from the side and from below.</summary>
    public int LightingAmbientMode = 1;
    public Color LightingAmbientColor;
    /// <summary>
    /// A list that the text leaves out stays empty; one that it gives as null becomes null.
    /// </summary>
    public List<GameObjectState> GameObjects = [];
    public List<CameraState> Cameras = [];
    public List<LightState> Lights = [];
    public List<MeshFilterState> MeshFilters = [];
    public List<MeshRendererState> MeshRenderers = [];
    public List<ParticleSystemState> ParticleSystems = [];
}

public struct GameObjectState
{
    public long Identifier, ParentIdentifier;
    public bool IsStatic, IsActive;
    public string Name, Tag;
    public int Layer;
    /// <summary>
    /// Pose and scale are relative to the parent, so the parent must be set without keeping the
    /// world pose.
    /// </summary>
    public Vector3 LocalPosition;
    public Quaternion LocalRotation;
    public Vector3 LocalScale;

    /// <summary>
    /// Number the object and its parent beforehand, or both come out as Nobody.
    /// </summary>
    public static GameObjectState Of(SceneObject thing) => new()
    {
        Identifier = GameObjectDatabase.GetIdentifier(thing),
        ParentIdentifier = GameObjectDatabase.GetIdentifier(thing.Transform.Parent?.SceneObject),
        IsStatic = thing.IsStatic,
        IsActive = thing.ActiveSelf,
        Name = thing.Name,
        Tag = thing.Tag,
        Layer = thing.Layer,
        LocalPosition = thing.Transform.LocalPosition,
        LocalRotation = thing.Transform.LocalRotation,
        LocalScale = thing.Transform.LocalScale,
    };

    public readonly SceneObject Build()
    {
        var built = new SceneObject(Name) { IsStatic = IsStatic, Tag = Tag ?? "", Layer = Layer };
        built.SetActive(IsActive);
        built.Transform.SetLocalPose(LocalPosition, LocalRotation);
        built.Transform.LocalScale = LocalScale;
        // Registering under the written number lets parents and component states find the new
        // object.
        GameObjectDatabase.AddIdentifierToSceneObject(built, Identifier);
        return built;
    }
}

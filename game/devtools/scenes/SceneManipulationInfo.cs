namespace QuillfenVR.RuntimeSceneSerialization;

/// <summary>What a tool outside the game asks of a running scene. The field names are those in the text.</summary>
public sealed class SceneManipulationInfo
{
    /// <summary>Numbers of objects, as <see cref="GameObjectDatabase"/> gives them.</summary>
    public List<long> ActivateIdentifiers = [], DeactivateIdentifiers = [];
    public List<string> EnabledShaderKeywords = [], DisabledShaderKeywords = [], ComponentClassNames = [];
    public List<ComponentReference> EnableComponentReferences = [], DisableComponentReferences = [];
    public bool LockHeadTracking;
    public float TimeScale = 1f;
    public bool EnablePhysicsAutoSimulation = true;
    public float PhysicsTimeStep = 0.013888889f; // seconds
    public string ShaderToReplaceName, ReplacementShaderName;
    public bool ShouldMoveCamera;
    public Vector3 CameraWorldPosition;
    public int MSAALevel, opaqueSortMode;
    public bool clearRenderQueues;
    public int CPULevel, GPULevel, FFRLevel;
}

/// <summary>A component by its object's number and its kind's place in <see cref="SceneManipulationInfo.ComponentClassNames"/>.</summary>
public struct ComponentReference
{
    public long GameObjectIdentifier;
    public int ComponentClassID;
}

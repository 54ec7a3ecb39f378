/// <summary>What a sea creature looks like, and how photos and weak hardware see it.</summary>
public class SeaCreatureBody : Component
{
    [Authored] private Transform[] photoRaycastTarget = [];
    [Authored] private float allowedOffscreenAngleForPhotos = 10f;
    [Authored] private bool allowSubjectWithLowScore;

    // Of what is put away while nobody sees it, and what follows all the same.
    [Authored] private float cullingSphereRadius = 1f;
    [Authored] private SceneObject cullingRoot;
    [Authored] private Transform alwaysRemainSyncedTransform;

    public Transform[] PhotoRaycastTarget => photoRaycastTarget;
    public float AllowedOffscreenAngleForPhotos => allowedOffscreenAngleForPhotos;
    public bool AllowSubjectWithLowScore => allowSubjectWithLowScore;
    public float CullingSphereRadius => cullingSphereRadius;
    public SceneObject CullingRoot => cullingRoot;
    public Transform AlwaysRemainSyncedTransform => alwaysRemainSyncedTransform;
}

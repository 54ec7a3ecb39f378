using QuillfenVR;

/// <summary>A plaque with its own words and its own picture.</summary>
public class HikingPlaquePrefabIniter : ComponentTemplateIniter<HikingPlaque>
{
    [Authored] private SoundClip voClip;
    [Authored] private SoundClip[] randomClips = [];
    [Authored] private SceneObject displayPrefab;

    protected override void Init(HikingPlaque copy) => copy.Setup(voClip, randomClips, displayPrefab);
}

namespace QuillfenVR;

/// <summary>How a part moves along with the face: a beard that chews, for one.</summary>
public class AvatarPartAnimationMappingData : Asset
{
    public class Mapping
    {
        public AnimationClip headClip, partClip;
    }

    [Authored] private Mapping[] mappings = [];

    public Mapping[] Mappings => mappings;

    public AnimationClip GetPartClipForHeadClip(AnimationClip headClip) => Array.Find(mappings, m => m.headClip == headClip)?.partClip;

    /// <summary>The part then answers to the face's own clips.</summary>
    public void AddPartClipsToAnimation(ClipPlayer part)
    {
        foreach (var mapping in mappings) part.AddClip(mapping.partClip, mapping.headClip.Name);
    }
}

namespace Tidewick.Engine;

/// <summary>Closes and opens the fingers of a hand model.</summary>
[Needs(typeof(SkinnedMeshRenderer))]
public sealed class FingerCurl : Component
{
    private const int FingerCount = 5, JointCount = 3;
    private static readonly string[] FingerNames = ["thumb", "index", "middle", "ring", "pinky"];

    // Set in the template.
    /// <summary>Each finger from stretched (start) to closed (end).</summary>
    [Authored] private AnimationClip? curl;
    [Authored] private float secondsToClose = 0.12f;

    /// <summary>How the thumb's root turns when it makes room for something thick, in degrees.</summary>
    [Authored] private Vector3 thumbAway = new(0f, 50f, 0f);

    private readonly Finger[] fingers = new Finger[FingerCount];
    private readonly List<Cover> covers = [];
    private FingerCurls shown = FingerCurls.Open;

    /// <summary>What the fingers are on their way to.</summary>
    public FingerCurls Target { get; set; } = FingerCurls.Open;

    /// <summary>Takes a pose without a way there.</summary>
    public void Set(FingerCurls pose)
    {
        shown = Target = pose;
        Show();
    }

    /// <summary>Lays a pose over what the fingers do otherwise, and over what was laid before. Its clip says how each
    /// joint bends from the stretched hand; fingers that it leaves out are free.</summary>
    /// <param name="weight">0 leaves the fingers as they are, 1 hides that.</param>
    public void Lay(AnimationClip pose, float weight)
    {
        int at = 0;
        while (at < covers.Count && covers[at].Pose != pose) at++;
        if (at == covers.Count) covers.Add(new(pose, 0f, weight));
        else covers[at] = covers[at] with { Target = weight };
    }

    /// <summary>How far the fingers can close before each one touches one of these things, as hand and things stand now.</summary>
    public FingerCurls Around(IReadOnlyList<Collider> things)
    {
        const int Steps = 16, StepsAway = 8;
        Span<float> curls = stackalloc float[FingerCount];
        for (int i = 0; i < FingerCount; i++)
        {
            // One that would stick right in something bends out of it first.
            // The thumb gives way to the other side.
            int step = 0, last = i == 0 ? -StepsAway : Steps;
            while (step != last && TouchesAt(step)) step += Math.Sign(last);
            if (step == Steps) step = 0;
            while (step < Steps && !TouchesAt(step + 1)) step++;
            curls[i] = step / (float)Steps;

            bool TouchesAt(int step)
            {
                Bend(fingers[i], step / (float)Steps);
                return Touches(fingers[i], things);
            }
        }
        Show();
        return new(curls[0], curls[1], curls[2], curls[3], curls[4]);
    }

    protected internal override void OnCreated()
    {
        var skin = Get<SkinnedMeshRenderer>()!;
        if (curl == null) curl = Assets.Load<AnimationClip>("Hands/curl");
        if (curl == null || skin.Mesh == null) return;

        var bones = skin.Mesh!.Bones;
        for (int i = 0; i < FingerCount; i++)
        {
            var joints = new Joint[JointCount];
            for (int k = 0; k < JointCount; k++)
            {
                string name = $"{FingerNames[i]}{k + 1}";
                int bone = Array.FindIndex(bones, b => b.Name == name);
                var track = Array.Find(curl!.Tracks, t => t.Target == name && t.Kind == TrackKind.Bend);
                if (bone < 0 || track is null)
                {
                    Log.Error($"{Name}: the hand needs a bone and a curl '{name}'", this);
                    return;
                }
                joints[k] = new(skin.Bones[bone]!, bones[bones[bone].Parent].Rotation.Inverse * bones[bone].Rotation, track);
            }
            fingers[i] = new(joints);
        }
        Show();
    }

    protected internal override void OnAnimate()
    {
        float most = Time.Delta / secondsToClose;
        if (!MoveCovers(most) && shown == Target) return;

        shown = new(
            Maths.MoveTowards(shown.Thumb, Target.Thumb, most), Maths.MoveTowards(shown.Index, Target.Index, most),
            Maths.MoveTowards(shown.Middle, Target.Middle, most), Maths.MoveTowards(shown.Ring, Target.Ring, most),
            Maths.MoveTowards(shown.Pinky, Target.Pinky, most));
        Show();
    }

    /// <returns>Whether any is on its way.</returns>
    private bool MoveCovers(float most)
    {
        bool moves = false;
        for (int i = 0; i < covers.Count; i++)
        {
            var cover = covers[i];
            if (cover.Weight == cover.Target) continue;

            covers[i] = cover with { Weight = Maths.MoveTowards(cover.Weight, cover.Target, most) };
            moves = true;
        }
        return moves;
    }

    private void Show()
    {
        for (int i = 0; i < FingerCount; i++)
        {
            Bend(fingers[i], shown[i]);
            foreach (var cover in covers)
                if (cover.Weight > 0f) Blend(fingers[i], cover);
        }
    }

    private static void Blend(in Finger finger, in Cover cover)
    {
        foreach (var joint in finger.Joints ?? [])
            foreach (var track in cover.Pose.Tracks)
                if (track.Target == joint.Track.Target && track.Kind == TrackKind.Bend)
                    joint.Bone.LocalRotation = Quaternion.Slerp(joint.Bone.LocalRotation, joint.Rest * BendAt(track, cover.Pose.Length), cover.Weight);
    }

    private static Quaternion BendAt(ClipTrack track, float seconds)
    {
        var bend = track.At(seconds);
        return new Quaternion(bend.x, bend.y, bend.z, bend.w);
    }

    private void Bend(in Finger finger, float closed)
    {
        foreach (var joint in finger.Joints ?? []) joint.Bone.LocalRotation = joint.Rest * BendAt(joint.Track, MathF.Max(closed, 0f) * curl!.Length);
        // Only the thumb opens further than flat.
        if (closed < 0f) finger.Joints![0].Bone.LocalRotation *= Quaternion.Euler(thumbAway * -closed);
    }

    /// <summary>Whether the finger's end lies against something. Fingers are soft: they give way by half their thickness.</summary>
    private static bool Touches(in Finger finger, IReadOnlyList<Collider> things)
    {
        if (finger.Joints is not [_, var middle, var last]) return true;

        var (from, joint) = (middle.Bone.Position, last.Bone.Position);
        // The tip is as far from the last joint as the middle one, near enough.
        var tip = joint + (last.Bone.Forward * Vector3.Distance(from, joint) * 0.85f);
        float radius = Vector3.Distance(from, joint) * 0.25f;
        for (int i = 0; i < things.Count; i++)
        {
            var thing = things[i];
            if (thing == null || !thing.IsActive) continue;

            if (IsNear(thing, tip, radius) || IsNear(thing, (joint + tip) * 0.5f, radius)) return true;
        }
        return false;

        static bool IsNear(Collider thing, Vector3 point, float radius) => (thing.ClosestPoint(point) - point).LengthSquared < radius * radius;
    }

    private readonly record struct Joint(Transform Bone, Quaternion Rest, ClipTrack Track);
    private readonly record struct Finger(Joint[]? Joints);
    private readonly record struct Cover(AnimationClip Pose, float Weight, float Target);
}

/*
 * Times ten animated hosts through the game's own world step and pose update, against the bare
 * matrix work of bending one mesh ten times. Prepare must run first: it fills the players for
 * Ours, and the arrays that Bare reads and overwrites at each call.
 */
using Numerics = System.Numerics;

namespace Tidewick.Bench;

/// <summary>Hosts who hover and wave: clips, bones and the mesh that they bend.</summary>
public sealed class WavingHosts : Benchmark
{
    private const int Count = 10;

    private readonly ClipPlayer[] players = new ClipPlayer[Count];
    private Vector3[] positions, normals, posedPositions, posedNormals;
    private BoneWeight[] weights;
    private Numerics.Matrix4x4[] rests, bones;
    /// <summary>
    /// Runs on from host to host and from call to call, so Bare bends each host to a new angle.
    /// </summary>
    private float seconds;

    public override string Name => $"{Count} hosts wave (against matrices for their bones and corners)";
    public override double Target => 2;

    public override void Prepare()
    {
        var mesh = Assets.Load<Mesh>("host")!;
        for (int i = 0; i < Count; i++)
        {
            players[i] = Assets.Load<SceneObject>("Hosts/Host")!.Copy().Get<ClipPlayer>()!;
            players[i].AddClip(Assets.Load<AnimationClip>("Hosts/wave")!, "wave").Wrap = ClipWrap.Loop;
            players[i]["wave"]!.Layer = 1;
            players[i].Play("wave");
        }
        (positions, normals, weights) = (mesh.Positions.ToArray(), mesh.Normals.ToArray(), mesh.BoneWeights.ToArray());
        (posedPositions, posedNormals) = (new Vector3[positions.Length], new Vector3[positions.Length]);
        rests = [.. mesh.BindPoses.Select(m => (Numerics.Matrix4x4)m)];
        bones = new Numerics.Matrix4x4[rests.Length];
    }

    public override void Ours()
    {
        // One step serves all ten players, so it stands outside the loop; the poses are then
        // updated host by host.
        World.Current.Step(1 / 90f);
        foreach (var player in players) player.Get<SkinnedMeshRenderer>()!.UpdatePose();
    }

    public override void Bare()
    {
        for (int host = 0; host < Count; host++)
        {
            seconds += 1 / 90f;
            for (int i = 0; i < bones.Length; i++)
            {
                Numerics.Matrix4x4.Invert(rests[i], out var rest);
                // With row vectors the left factor acts first: rest pose, then a turn about X by
                // at most one radian, then the rest pose undone.
                bones[i] = rests[i] * Numerics.Matrix4x4.CreateFromYawPitchRoll(0, MathF.Sin(seconds + i), 0) * rest;
            }
            for (int i = 0; i < positions.Length; i++)
            {
                ref readonly var pull = ref weights[i];
                var bend = bones[pull.bone0];
                // A corner at 0.999 or more follows its first bone alone; one at 0.7 and 0.3 gets
                // both matrices blended by those weights. Further weights aren't read.
                if (pull.weight0 < 0.999f) bend = (bend * pull.weight0) + (bones[pull.bone1] * pull.weight1);
                posedPositions[i] = Numerics.Vector3.Transform(positions[i], bend);
                posedNormals[i] = Numerics.Vector3.TransformNormal(normals[i], bend);
            }
        }
    }
}

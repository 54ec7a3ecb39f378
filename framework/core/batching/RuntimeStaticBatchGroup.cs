using System.Collections;

namespace QuillfenVR;

/// <summary>Pieces of scenery that become one mesh, a moment after their place has woken.</summary>
public class RuntimeStaticBatchGroup : Component
{
    private const int CornersInAFrame = 12000;

    /// <summary>A large place is built over several frames: it is all there once so many have brought no other piece.</summary>
    private const int StillFrames = 5;

    /// <summary>How many corners were joined in which frame, in all groups together.</summary>
    private static readonly PerWorld<(int Frame, int Corners)> Work = new();

    private readonly List<RuntimeStaticBatchObject> objectsToBatch = [];

    public bool IsBatching { get; private set; }
    public bool HasBatchingRun { get; private set; }

    /// <summary>False once the group has been made: the piece is then drawn by itself.</summary>
    public bool RegisterBatchObject(RuntimeStaticBatchObject piece)
    {
        if (HasBatchingRun)
        {
            Log.Warning($"Tried to add {piece.Name} to static batching group for {Name}, but batching has already run.", piece);
            return false;
        }
        if (!objectsToBatch.Contains(piece)) objectsToBatch.Add(piece);
        return true;
    }

    protected override void OnEnabled()
    {
        if (!HasBatchingRun) Start(RunBatching());
    }

    private IEnumerator RunBatching()
    {
        IsBatching = true;
        try
        {
            for (int known = 0, still = 0; still < StillFrames; still++)
            {
                if (objectsToBatch.Count > known) (known, still) = (objectsToBatch.Count, 0);
                yield return null; // the others join meanwhile
            }
            yield return Wait.PhysicsStep;

            yield return Combine();
            HasBatchingRun = true;
        }
        finally
        {
            IsBatching = false;
        }
    }

    /// <summary>What is switched off becomes one piece with all that will be switched on together with it.</summary>
    private IEnumerator Combine()
    {
        var pieces = objectsToBatch.FindAll(static p => p != null && p.Renderer is { Enabled: true, Mesh: { } mesh } && mesh);
        foreach (var set in pieces.GroupBy(static p => SwitchOf(p.Renderer.SceneObject)).ToArray())
            if (set.Count() > 1) yield return Combine([.. set], set.Key);
    }

    /// <summary>None for what is seen already.</summary>
    private static SceneObject SwitchOf(SceneObject thing)
    {
        while (thing is { ActiveSelf: true }) thing = thing.Transform.Parent?.SceneObject;
        return thing;
    }

    /// <summary>Over some frames, if there is much to join. The pieces are seen until the whole is there.</summary>
    private IEnumerator Combine(RuntimeStaticBatchObject[] pieces, SceneObject switched)
    {
        var (whole, parent) = (new Mesh(Name), switched == null ? Transform : switched.Transform);
        foreach (var piece in pieces)
        {
            while (Work.Value is var (frame, corners) && frame == Time.FrameCount && corners > CornersInAFrame) yield return null;

            int before = whole.VertexCount;
            whole.Append(Painted(piece.Renderer), parent.ToWorld.Inverse * piece.Renderer.Transform.ToWorld);
            Work.Value = (Time.FrameCount, whole.VertexCount - before + (Work.Value.Frame == Time.FrameCount ? Work.Value.Corners : 0));
        }
        foreach (var piece in pieces) piece.Renderer.Enabled = false;
        var place = switched == null ? SceneObject : new SceneObject(Name, parent);
        var renderer = place.Add<MeshRenderer>();
        (renderer.Mesh, renderer.SharedMaterials, renderer.Shadows) = (whole, pieces[0].Renderer.SharedMaterials, pieces[0].Renderer.Shadows);
    }

    /// <summary>A copy's own tint goes into the colours of its corners.</summary>
    private static Mesh Painted(MeshRenderer renderer)
    {
        if (renderer.Tint == Color.White) return renderer.Mesh;

        var mesh = renderer.Mesh.Copy();
        var colors = new Color[mesh.VertexCount];
        for (int i = 0; i < colors.Length; i++) colors[i] = (mesh.Colors.Length > 0 ? mesh.Colors[i] : Color.White) * renderer.Tint;
        mesh.Colors = colors;
        return mesh;
    }
}

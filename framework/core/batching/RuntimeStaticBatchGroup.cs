using System.Collections;

namespace QuillfenVR;

/// <summary>Pieces of scenery that become one mesh, a moment after their place has woken.</summary>
public class RuntimeStaticBatchGroup : Component
{
    /// <summary>Far fewer than any machine joins meanwhile.</summary>
    private const int CornersInAFrame = 12000;

    /// <summary>A large place is woken and built over several frames: it is all there once so many have brought no other piece.</summary>
    private const int StillFrames = 5;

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
                if (objectsToBatch.Count > known || World.Current.IsAwakening) (known, still) = (objectsToBatch.Count, 0);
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

    /// <summary>The pieces are seen until the whole is there: it is joined beside the game, for some frames if there is much to join.</summary>
    private IEnumerator Combine(RuntimeStaticBatchObject[] pieces, SceneObject switched)
    {
        var parent = switched == null ? Transform : switched.Transform;
        var parts = Array.ConvertAll(pieces, p => new Part(p.Renderer.Mesh, p.Renderer.Tint, parent.ToWorld.Inverse * p.Renderer.Transform.ToWorld));
        var whole = new Mesh(Name, () => Join(parts));
        if (WorldDrawing.Current is not null)
        {
            whole.ReadSoon();
            for (int corners = parts.Sum(static p => p.Mesh.VertexCount); corners > 0; corners -= CornersInAFrame) yield return null;
        }
        foreach (var piece in pieces) piece.Renderer.Enabled = false;
        var place = switched == null ? SceneObject : new SceneObject(Name, parent);
        var renderer = place.Add<MeshRenderer>();
        (renderer.Mesh, renderer.SharedMaterials, renderer.Shadows) = (whole, pieces[0].Renderer.SharedMaterials, pieces[0].Renderer.Shadows);
    }

    private static Mesh Join(Part[] parts)
    {
        var whole = new Mesh();
        foreach (var part in parts) whole.Append(Painted(part), part.Place);
        return whole;
    }

    /// <summary>A copy's own tint goes into the colours of its corners.</summary>
    private static Mesh Painted(in Part part)
    {
        if (part.Tint == Color.White) return part.Mesh;

        var mesh = part.Mesh.Copy();
        var colors = new Color[mesh.VertexCount];
        for (int i = 0; i < colors.Length; i++) colors[i] = (mesh.Colors.Length > 0 ? mesh.Colors[i] : Color.White) * part.Tint;
        mesh.Colors = colors;
        return mesh;
    }

    private readonly record struct Part(Mesh Mesh, Color Tint, Matrix4x4 Place);
}

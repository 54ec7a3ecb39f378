using QuillfenVR;

public enum MeshProcessType { SmoothShade }

/// <summary>Makes changed copies of meshes, one for each, and knows whose copies they are.</summary>
public class MeshProcessManager : SingletonBehaviour<MeshProcessManager>
{
    /// <summary>Metres: vertices in one cell of this size are one corner.</summary>
    private const float VERT_MERGE_THRESHOLD = 0.0001f;

    /// <summary>Changes a mesh in place.</summary>
    public delegate void ProcessFuncDelegate(Mesh mesh);

    private readonly Dictionary<MeshProcessType, ProcessTypeModule> processModules = [];

    protected override void OnCreated()
    {
        base.OnCreated();
        RegisterProcessModule(MeshProcessType.SmoothShade, SmoothShade);
    }

    public void RegisterProcessModule(MeshProcessType processType, ProcessFuncDelegate processFunc) => processModules.Add(processType, new(processFunc));
    public Mesh GetProcessedMesh(MeshProcessType processType, Mesh origMesh) => processModules[processType].Process(origMesh);

    /// <summary>Whose copy a mesh is; itself, if it is nobody's.</summary>
    public Mesh GetOriginalMesh(MeshProcessType processType, Mesh procMesh) => processModules[processType].OriginalOf(procMesh);

    /// <summary>Lets light run smoothly over edges: the corners that meet in one place share the mean of their normals.</summary>
    private static void SmoothShade(Mesh mesh)
    {
        var groups = new Dictionary<Vector3Int, (int Size, Vector3 TotalNormal)>();
        var positions = mesh.Positions;
        var normals = mesh.Normals.ToArray();
        for (int i = 0; i < normals.Length; i++)
        {
            var cell = CellOf(positions[i]);
            var (size, total) = groups.GetValueOrDefault(cell);
            groups[cell] = (size + 1, total + normals[i]);
        }
        for (int i = 0; i < normals.Length; i++)
            if (groups[CellOf(positions[i])] is { Size: > 1 } group) normals[i] = group.TotalNormal * (1f / group.Size);
        mesh.Normals = normals;

        static Vector3Int CellOf(Vector3 p) => new((int)(p.x / VERT_MERGE_THRESHOLD), (int)(p.y / VERT_MERGE_THRESHOLD), (int)(p.z / VERT_MERGE_THRESHOLD));
    }

    private sealed class ProcessTypeModule(ProcessFuncDelegate processFunc)
    {
        private readonly Dictionary<Mesh, Mesh> meshMappings = [], reverseMeshMappings = [];

        public Mesh OriginalOf(Mesh processed) => reverseMeshMappings.GetValueOrDefault(processed, processed);

        public Mesh Process(Mesh original)
        {
            if (meshMappings.TryGetValue(original, out var known)) return known;

            var copy = original.Copy();
            processFunc(copy);
            reverseMeshMappings[copy] = original;
            return meshMappings[original] = meshMappings[copy] = copy;
        }
    }
}

/*
 * Builds a forking tree from spawned branches and puts a leaf on each tip that is left. The
 * setters, SetAll and GenerateTree draw a new seed, while GrowAgain brings its own; all of them
 * end in Generate, which replaces the old tree. There, Fork runs once per pass over the shared
 * list of branches, and AddLeaf follows. Because the draws come from the seed, handing Growth back
 * to GrowAgain repeats them.
 */
using QuillfenVR;

/// <summary>Grows a tree that forks at every tip, so many times.</summary>
public class TreeGenerator : Component
{
    // The greatest differences that chance makes: degrees, and shares of a branch's length.
    private const float AngleJitter = 5f, RatioJitter = 0.125f;

    [Authored] private int iterations = 4;

    // Of the two branches at each tip: the length compared to the one before, and degrees to one side and the other.
    [Authored] private float ratio = 0.5f, ratio2 = 0.5f, angle = 60f, angle2 = 60f;
    [Authored] private float jitter;
    [Authored] private FractalTreeBranch treeBranchPrefab;
    [Authored] private Transform parentTransform;
    [Authored] private SceneObject leafPrefab;
    [Authored] private FractalTreePropertyItem fractalTreeProperty;

    private List<FractalTreeBranch> branches = [];
    private FractalTreeBranch trunk;
    private int seed;

    public FractalTreePropertyItem FractalTreeProperty => fractalTreeProperty;
    internal FractalTreeBranch Trunk => trunk;

    /// <summary>All that it takes to grow the same tree again.</summary>
    internal (int Iterations, float Ratio, float Ratio2, float Angle, float Angle2, float Jitter, int Seed) Growth =>
        (iterations, ratio, ratio2, angle, angle2, jitter, seed);

    protected override void OnStarted()
    {
        // A tree grown before the start, as GrowAgain may do, is kept.
        if (trunk == null) GenerateTree();
    }

    /// <summary>
    /// The cast cuts the fraction off, so 3.9 gives 3 passes.
    /// </summary>
    public void SetIterations(float value) => Set(ref iterations, (int)value);
    public void SetRatio1(float value) => Set(ref ratio, value);
    public void SetRatio2(float value) => Set(ref ratio2, value);
    public void SetAngle1(float value) => Set(ref angle, value);
    public void SetAngle2(float value) => Set(ref angle2, value);
    public void SetJitter(float value) => Set(ref jitter, value);

    private void Set<T>(ref T field, T value)
    {
        field = value;
        GenerateTree();
    }

    /// <summary>Several at once, for one tree.</summary>
    internal void SetAll(int newIterations, float newRatio, float newRatio2, float newAngle, float newAngle2, float newJitter)
    {
        (iterations, ratio, ratio2, angle, angle2, jitter) = (newIterations, newRatio, newRatio2, newAngle, newAngle2, newJitter);
        GenerateTree();
    }

    internal void GrowAgain((int Iterations, float Ratio, float Ratio2, float Angle, float Angle2, float Jitter, int Seed) growth)
    {
        (iterations, ratio, ratio2, angle, angle2, jitter, seed) = growth;
        Generate();
    }

    public void GenerateTree()
    {
        seed = SharedRandom.Range(0, int.MaxValue);
        Generate();
    }

    private void Generate()
    {
        // The shared random source is seeded here for this tree alone. Its state is put back after
        // the last draw, or whatever draws next elsewhere would follow from the tree's seed.
        var others = SharedRandom.State;
        SharedRandom.Seed(seed);
        if (trunk != null) DestroyNow(trunk.SceneObject);
        trunk = SpawnUtils.SpawnFromTemplate(treeBranchPrefab, parentTransform.Position, parentTransform.Rotation, parentTransform);
        trunk.Name = "Trunk";
        trunk.Transform.LocalEulerAngles = new(0f, 90f, 0f);
        branches = [trunk];
        // Each pass doubles the tips: 4 passes give 1, 2, 4, 8 and then 16, so 31 branches and 16
        // leaves. With 0 passes the bare trunk gets the leaf.
        for (int pass = 0; pass < iterations; pass++) Fork();
        foreach (var branch in branches)
            if (!branch.HasBranched) AddLeaf(branch);
        SharedRandom.State = others;
        if (fractalTreeProperty != null) fractalTreeProperty.Init(iterations, ratio, ratio2, angle, angle2, jitter);
    }

    /// <summary>Backwards: those that grow now wait for the next time.</summary>
    private void Fork()
    {
        for (int i = branches.Count - 1; i >= 0; i--)
        {
            var branch = branches[i];
            if (branch.HasBranched) continue;

            // One turn opens or closes both sides, and one stretch gives to the first what it
            // takes from the second. With angles of 60, ratios of 0.5, a turn of 3 and a stretch
            // of 0.1, the branches get 63 and -63 degrees, and 0.6 and 0.4 of the length. Both are
            // drawn even when jitter is 0, so jitter doesn't shift the later draws.
            float turn = SharedRandom.Range(-AngleJitter, AngleJitter) * jitter, stretch = SharedRandom.Range(-RatioJitter, RatioJitter) * jitter;
            var first = branch.Branch(1, angle + turn, ratio + stretch, treeBranchPrefab);
            var second = branch.Branch(-1, -(angle2 + turn), ratio2 - stretch, treeBranchPrefab);
            (first.Name, second.Name) = ("Branch1", "Branch2");
            branch.SetHasBranched(true);
            // Both go in at i, which moves this branch up by two; the loop goes on at i - 1, below
            // them.
            branches.Insert(i, first);
            branches.Insert(i, second);
        }
    }

    private void AddLeaf(FractalTreeBranch branch)
    {
        var leaf = SpawnUtils.SpawnFromTemplate(leafPrefab, branch.EndTransform.Position, Quaternion.Identity, branch.EndTransform);
        // Turned once, to where the camera is now, so the seed doesn't settle how leaves face.
        leaf.Transform.LookAt(Rig.CameraTransform.Position, branch.Transform.Up);
    }
}

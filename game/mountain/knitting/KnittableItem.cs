using QuillfenVR;

/// <summary>One letter of the pattern, and what there is when it is knitted.</summary>
public class StepData
{
    [Authored] private string morseChar = "";

    /// <summary>How tall the thing is by then, as a part of its whole height.</summary>
    [Authored] private float heightPercentage = 1f;

    /// <summary>They come with this step.</summary>
    [Authored] private SceneObject[] parts = [];

    public char MorseChar => morseChar[0];
    public float HeightPercentage => heightPercentage;
    public SceneObject[] Parts => parts;
}

/// <summary>Grows step by step between two needles, from which it hangs by its yarn. After the last step it is like any other thing.</summary>
public class KnittableItem : PropertyItem, ILaidOutAnew
{
    private const float MAX_YARN_LENGTH = 0.7f, YARN_TENSION_SCALE = 50f; // metres, newtons a metre
    private const float PINCH_DISTANCE = 0.2f, FIRST_STAGE_SCALE = 0.5f; // share of its height, share of its size
    private const float Drag = 1f, AngularDrag = 10f;

    private static readonly string[] BoneNames = ["thing", "left", "right"];

    [Authored] private StepData[] steps = [];
    [Authored] private MeshRenderer meshRenderer;

    /// <summary>Reached with the last step.</summary>
    [Authored] private GoalData completionGoal;

    private readonly Vector3[] anchors = new Vector3[2];
    private KnittingNeedleController[] needles = [];
    private SkinnedMeshRenderer skinnedMeshRenderer;
    private Body body;
    private float origMass, origDrag, origAngularDrag;

    /// <summary>The needles are too far from each other, or from it.</summary>
    public event Action<KnittableItem> OnPulledApart;

    /// <summary>-1 before the first.</summary>
    public int CurrentStepIndex { get; private set; } = -1;
    public int NumSteps => steps.Length;
    public bool IsFullyKnitted => CurrentStepIndex == NumSteps - 1;
    public bool IsOnNeedles => needles.Length > 0;
    bool ILaidOutAnew.IsLaidOutAnew => IsOnNeedles; // from then on it is yarn again

    /// <summary>Halfway between the two places where the yarn meets it.</summary>
    public Vector3 GetNeedleAnchorsMidPoint => meshRenderer.Transform.ToWorldPoint((anchors[0] + anchors[1]) / 2f);

    public char GetStepMorseChar(int step) => steps[step].MorseChar;

    protected override void FlexibleAwake()
    {
        base.FlexibleAwake();
        foreach (var step in steps.SkipLast(1)) Show(step, false);
    }

    public void PrepareForKnitting(KnittingNeedleController left, KnittingNeedleController right)
    {
        needles = [left, right];
        foreach (var step in steps) Show(step, false);
        skinnedMeshRenderer = new SceneObject("KnittingMesh", meshRenderer.Transform).Add<SkinnedMeshRenderer>();
        meshRenderer.Enabled = GrabbableItem.Enabled = false;

        body = WorldItem.GetPropertyItem<PhysicsItem>().PrimaryRigidbody;
        (origMass, origDrag, origAngularDrag) = (body.Mass, body.Drag, body.AngularDrag);
        (body.Drag, body.AngularDrag, body.DetectsCollisions) = (Drag, AngularDrag, false);
    }

    public void IncrementStep()
    {
        if (!IsFullyKnitted) SetStep(CurrentStepIndex + 1);
    }

    public void SetStep(int step)
    {
        if (step == CurrentStepIndex) return;

        if (CurrentStepIndex >= 0) Show(steps[CurrentStepIndex], false);
        CurrentStepIndex = step;
        Show(steps[step], true);
        if (IsFullyKnitted) Finish();
        else Stretch(steps[step].HeightPercentage);
    }

    private static void Show(StepData step, bool isThere)
    {
        foreach (var part in step.Parts) part.SetActive(isThere);
    }

    /// <summary>There is nothing above the height yet, and what is just below it hangs on the nearer needle.</summary>
    private void Stretch(float height)
    {
        var mesh = meshRenderer.Mesh.Copy();
        var (low, size) = (mesh.Bounds.Min, mesh.Bounds.Size);
        float middle = mesh.Bounds.center.x, top = low.y + (size.y * height);
        var positions = mesh.Positions.ToArray();
        var weights = new BoneWeight[positions.Length];
        for (int i = 0; i < positions.Length; i++)
        {
            ref var place = ref positions[i];
            place.y = MathF.Min(place.y, top);
            float hangs = Maths.Clamp01(1f - ((top - place.y) / (size.y * PINCH_DISTANCE)));
            weights[i] = new BoneWeight { weight0 = 1f - hangs, bone1 = place.x < middle ? 1 : 2, weight1 = hangs };
        }
        mesh.Positions = positions;
        mesh.BoneWeights = weights;
        for (int i = 0; i < anchors.Length; i++) anchors[i] = new Vector3(middle + (size.x * (i == 0 ? -0.25f : 0.25f)), top, mesh.Bounds.center.z);
        mesh.SetBones(
            [
                new(BoneNames[0], -1, Vector3.Zero, Quaternion.Identity),
                new(BoneNames[1], 0, anchors[0], Quaternion.Identity),
                new(BoneNames[2], 0, anchors[1], Quaternion.Identity)
            ]);

        skinnedMeshRenderer.Mesh = mesh;
        skinnedMeshRenderer.SharedMaterials = meshRenderer.SharedMaterials;
        var look = new PropertyBlock();
        meshRenderer.GetPropertyBlock(look);
        skinnedMeshRenderer.SetPropertyBlock(look);

        float share = Maths.Lerp(FIRST_STAGE_SCALE, 1f, (float)CurrentStepIndex / (NumSteps - 1));
        Transform.LocalScale = Vector3.One * share;
        body.Mass = origMass * share;
    }

    private void Finish()
    {
        Transform.LocalScale = Vector3.One;
        (body.Mass, body.Drag, body.AngularDrag, body.DetectsCollisions) = (origMass, origDrag, origAngularDrag, true);
        meshRenderer.Enabled = GrabbableItem.Enabled = true;
        needles = [];
        Destroy(skinnedMeshRenderer.SceneObject);
        if (completionGoal != null) GoalManager.Instance.CompleteGoal(completionGoal);
    }

    protected override void OnLateFrame()
    {
        for (int i = 0; i < needles.Length && CurrentStepIndex >= 0; i++)
            skinnedMeshRenderer.Bones[i + 1].LocalPosition = meshRenderer.Transform.ToLocalPoint(needles[i].YarnEmissionPoint.Position);
    }

    protected override void OnPhysicsStep()
    {
        if (needles.Length == 0 || CurrentStepIndex < 0) return;

        bool isPulledApart = Vector3.Distance(needles[0].YarnEmissionPoint.Position, needles[1].YarnEmissionPoint.Position) >= MAX_YARN_LENGTH;
        for (int i = 0; i < needles.Length && !isPulledApart; i++)
        {
            var anchor = meshRenderer.Transform.ToWorldPoint(anchors[i]);
            var yarn = needles[i].YarnEmissionPoint.Position - anchor;
            isPulledApart = yarn.Length > MAX_YARN_LENGTH;
            body.AddForceAt(yarn * YARN_TENSION_SCALE, anchor);
        }
        if (isPulledApart) OnPulledApart?.Invoke(this);
    }
}

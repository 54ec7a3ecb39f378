namespace QuillfenVR;

// What floats: how high and how it wants to lie, and how much of it is under water.
public partial class BuoyancyBodyController
{
    /// <summary>Two sides this much alike count as equal.</summary>
    private const float REQUIRED_SQUARENESS_FOR_ROTATIONAL_BALANCE = 0.85f;

    private bool wasRotationModeDeterminedAtRuntime;
    private float heightBasedOnIdealFloatingRotation;

    // One sample for what floats by itself, the corners for what a hand dips in.
    private bool useCheapCalculation = true;
    private Vector3[] underwaterTestingLocalPoints = [], underwaterTestingPointsPreviousWorldPositions = [];
    private bool[] isPointUnderwater = [];

    private FluidContainerController fluidContainerController;
    private int frameOfLastFluidContainerUpdate = -1;
    private float previousPercentageUnderwaterForFluidUpdate;

    /// <summary>0 to 1.</summary>
    public float PercentageUnderwater { get; private set; }
    public BuoyancyRotationMode DetectedRotationMode => rotationMode;

    private void RefreshShape(PhysicsItem item)
    {
        var bounds = item.LocalBounds;
        CalculateRotationalGoal(bounds.Size);
        RefreshCornerInformation(bounds);
    }

    // ---- how it lies ----

    private void CalculateRotationalGoal(Vector3 size)
    {
        if (wasRotationModeDeterminedAtRuntime) rotationMode = BuoyancyRotationMode.AutoAssign;

        // The faces across x, y and z: whether they are square, and how large.
        Span<bool> isSquare = [IsSquare(size.y, size.z), IsSquare(size.x, size.z), IsSquare(size.x, size.y)];
        Vector3 areas = new(size.y * size.z, size.x * size.z, size.x * size.y);
        int firstSquare = isSquare.IndexOf(true), largest = Largest(areas);
        if (rotationMode == BuoyancyRotationMode.AutoAssign) ChooseRotationMode(size, areas, firstSquare, largest, isSquare.Count(true));

        switch (rotationMode)
        {
            case BuoyancyRotationMode.Cube or BuoyancyRotationMode.Sphere:
                heightBasedOnIdealFloatingRotation = (size.x + size.y + size.z) / 3f;
                break;
            case BuoyancyRotationMode.Cylindrical:
                int along = firstSquare >= 0 ? firstSquare : AxisOfRod();
                heightBasedOnIdealFloatingRotation = (size[(along + 1) % 3] + size[(along + 2) % 3]) / 2f;
                break;
            case BuoyancyRotationMode.Flat:
                heightBasedOnIdealFloatingRotation = size[firstSquare >= 0 ? firstSquare : largest];
                break;
            default:
                Log.Warning($"Buoyancy rotation mode could not be calculated for some reason: {Name}", this);
                break;
        }
    }

    private void ChooseRotationMode(Vector3 size, Vector3 areas, int firstSquare, int largest, int squares)
    {
        if (squares >= 2)
        {
            rotationMode = BuoyancyRotationMode.Cube;
            return;
        }
        // A board lies on its largest side. With one square side it is a disc, if that is the largest, or else a rod.
        int axis = squares == 0 ? largest : firstSquare;
        bool isBoard = squares == 0 || (areas[axis] > areas[(axis + 1) % 3] && areas[axis] > areas[(axis + 2) % 3]);
        rotationMode = isBoard ? BuoyancyRotationMode.Flat : BuoyancyRotationMode.Cylindrical;
        rotationReferenceVector = Vector3.Zero;
        rotationReferenceVector[axis] = isBoard ? 1f : size[axis];
    }

    private int AxisOfRod()
    {
        if (!wasRotationModeDeterminedAtRuntime)
            return rotationReferenceVector.x >= rotationReferenceVector.y && rotationReferenceVector.x >= rotationReferenceVector.z
                ? 0
                : rotationReferenceVector.y >= rotationReferenceVector.z
                ? 1
                : 2;

        Log.Warning($"Rotation mode is set to cylindrical, but no sides are square. Assuming cylinder is on Y axis. Math may be off: {Name}", this);
        return 1;
    }

    private static bool IsSquare(float a, float b) => MathF.Max(a, b) > 0f && MathF.Min(a, b) / MathF.Max(a, b) >= REQUIRED_SQUARENESS_FOR_ROTATIONAL_BALANCE;

    /// <summary>Of equal ones the later axis.</summary>
    private static int Largest(Vector3 areas) => areas.x > MathF.Max(areas.y, areas.z) ? 0 : areas.y > areas.z ? 1 : 2;

    // ---- how deep it is ----

    /// <summary>What may come to lie on any side, as an apple, is measured from its middle: its foot may be on top.</summary>
    private Vector3 Place => rotationMode == BuoyancyRotationMode.Cube ? PhysicsItem.Middle : PhysicsItem.HasRigidbody ? PhysicsItem.Position : Transform.Position;

    private void RefreshCornerInformation(Bounds bounds)
    {
        var half = bounds.extents;
        if (rotationMode == BuoyancyRotationMode.Sphere) underwaterTestingLocalPoints = [new(0f, half.y, 0f), new(0f, -half.y, 0f)];
        else
        {
            underwaterTestingLocalPoints = new Vector3[8];
            for (int i = 0; i < 8; i++)
                underwaterTestingLocalPoints[i] = bounds.center + Vector3.Scale(half, new((i & 4) == 0 ? -1 : 1, (i & 2) == 0 ? -1 : 1, (i & 1) == 0 ? -1 : 1));
        }
        isPointUnderwater = new bool[underwaterTestingLocalPoints.Length];
        underwaterTestingPointsPreviousWorldPositions = new Vector3[underwaterTestingLocalPoints.Length];
        NotePoints();
    }

    /// <summary>From here on their speed counts, not from where they last were in water.</summary>
    private void NotePoints()
    {
        for (int i = 0; i < underwaterTestingLocalPoints.Length; i++) underwaterTestingPointsPreviousWorldPositions[i] = GetWorldPositionOfTestingPoint(i);
        if (useCheapCalculation) underwaterTestingPointsPreviousWorldPositions[0] = Place;
    }

    /// <summary>A ball's points don't turn with it.</summary>
    public Vector3 GetWorldPositionOfTestingPoint(int index) => rotationMode == BuoyancyRotationMode.Sphere
        ? Transform.Position + underwaterTestingLocalPoints[index] : Transform.ToWorldPoint(underwaterTestingLocalPoints[index]);

    public void DetermineIfPointsAreUnderwater()
    {
        float before = PercentageUnderwater;
        if (ActiveFluidArea == null)
        {
            Array.Clear(isPointUnderwater);
            PercentageUnderwater = 0f;
        }
        else
        {
            var place = Place;
            float depth = ActiveFluidArea.GetDistanceUnderWaterFromWorldPos(place, PERCENTAGE_OF_WAVE_HEIGHT_TO_USE) + floatHeightManualOffset;
            PercentageUnderwater = useCheapCalculation ? TestAsOnePoint(place, depth) : TestPoints(place, depth);
            if (fluidContainerController != null) UpdateFluidContainer();
        }
        float now = PercentageUnderwater;
        if ((before == 0f) != (now == 0f) || (before == 1f) != (now == 1f)) ResetLastPositions();
        if ((before == 0f) != (now == 0f)) OnUnderwaterStateChange?.Invoke(this);
    }

    private float TestAsOnePoint(Vector3 place, float depth)
    {
        float height = heightBasedOnIdealFloatingRotation * (rotationMode == BuoyancyRotationMode.Cube ? 0.5f : 1f); // from its middle, half of it is below
        ReportPoint(0, place, depth + height > 0f);
        return height > 0f ? Maths.Clamp01((depth + height) / height * 0.5f) : depth > 0f ? 1f : 0f;
    }

    private float TestPoints(Vector3 place, float depth)
    {
        float under = 0f, all = 0f;
        for (int i = 0; i < underwaterTestingLocalPoints.Length; i++)
        {
            // Each point stands for its mirror image through the body's middle.
            var point = GetWorldPositionOfTestingPoint(i);
            float own = depth + (point.y - place.y);
            ReportPoint(i, point, own > 0f);
            under += MathF.Max(own, 0f);
            all += MathF.Abs(own);
        }
        return all > 0f ? Maths.Clamp01(under / all) : 0.5f;
    }

    private void ReportPoint(int index, Vector3 place, bool isUnder)
    {
        bool hasChanged = isPointUnderwater[index] != isUnder;
        isPointUnderwater[index] = isUnder;
        var velocity = (place - underwaterTestingPointsPreviousWorldPositions[index]) / Time.Delta;
        underwaterTestingPointsPreviousWorldPositions[index] = place;
        if (hasChanged) OnPointChangedUnderwaterState?.Invoke(this, place, velocity, isUnder);
    }

    // ---- a cup that is dipped in ----

    /// <summary>It fills as far as it is under water, and gives all of it back when it goes down altogether.</summary>
    private void UpdateFluidContainer()
    {
        if (frameOfLastFluidContainerUpdate == Time.FrameCount) return;

        frameOfLastFluidContainerUpdate = Time.FrameCount;
        float before = previousPercentageUnderwaterForFluidUpdate, now = previousPercentageUnderwaterForFluidUpdate = PercentageUnderwater;
        if (before < 1f && now == 1f && fluidContainerController.ParticleCollectionZone.GetTotalQuantity() > 0f) fluidContainerController.Empty();
        else if (now is > 0f and < 1f && now != before && now > fluidContainerController.FluidFullPercent && ActiveFluidArea.FluidType.Alive is { } fluid)
        {
            var water = ActiveFluidArea.AssociatedParticleCollectionZone;
            float celsius = ActiveFluidArea.TemperatureModifierArea != null
                ? ActiveFluidArea.TemperatureModifierArea.TemperatureCelsius
                : TemperatureManager.ROOM_TEMPERATURE_CELSIUS;
            fluidContainerController.FillToAmount(fluid, now, water != null ? water.CalculateCombinedFluidColor(forceRecalculation: false) : fluid.OverallColor, celsius);
        }
        fluidContainerController.SetIsPouringEnabled(now <= 0f);
    }
}

/*
 * Fills foundSubjects and foundItems afresh with what externalCam has in its frame, each time
 * GetSubjectsOfCurrentView is called. The registered priority subjects come first, through Look,
 * and then a grid of rays covers the rest of the view. Both ways lead to Consider, which climbs
 * from the thing hit to its topmost parent, and to AddSubjectIfValid, which filters, measures and
 * scores each item. An item already listed is skipped, so the earlier priority pass decides how it
 * is recorded.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Finds out what the lens sees.</summary>
public partial class CameraTool
{
    /// <summary>
    /// These count the gaps, not the rays: the loops include both ends, which makes 12 columns by 8
    /// rows, 96 rays.
    /// </summary>
    private const int RAYCASTS_X = 11, RAYCASTS_Y = 7;
    private const float Aspect = (float)CameraPicture.Width / CameraPicture.Height;
    private const float SCORE_THRESHOLD_TO_INCLUDE_AS_SUBJECT = 0.037f, FarthestSubject = 100f;

    /// <summary>A part of something else in the picture counts a little less than the whole.</summary>
    private const float ChildSize = 0.95f;
    private static readonly Vector2 CENTER_OF_VIEWPORT = new(0.5f, 0.5f);

    // Set in the template.
    [Authored] private Curve sizeImportancePerCenterednessCurve;
    /// <summary>
    /// May be null, and then nothing is ignored.
    /// </summary>
    [Authored] private WorldItemDataCollection ignoredSubjectDatas;

    // In the order in which they were found; entries with the same index belong together.
    private readonly List<CameraPictureSubject> foundSubjects = [];
    private readonly List<WorldItem> foundItems = [];

    /// <summary>First what wants to be found, then whatever a grid of rays meets.</summary>
    private void GetSubjectsOfCurrentView()
    {
        foundSubjects.Clear();
        foundItems.Clear();
        float halfHeight = externalCam.FieldOfView / 2f;
        // The tangent scales with the aspect, the angle does not. At 4:3, a half height of 29
        // degrees gives about 36.5 degrees to each side, where plain multiplying would give 38.7.
        float halfWidth = MathF.Atan(MathF.Tan(halfHeight * Maths.ToRadians) * Aspect) * Maths.ToDegrees;
        foreach (var subject in CameraToolManager.Instance.PrioritySubjects)
            if (subject.AssociatedWorldItem.Alive is { } item && item.GetPropertyItem<PhysicsItem>() is { } body) Look(subject, body, halfWidth, halfHeight);

        for (int column = 0; column <= RAYCASTS_X; column++)
        {
            // Column 0 looks along the left edge and column 11 along the right. The gaps being odd
            // in number, no ray runs through the very centre: columns 5 and 6 pass it at an
            // eleventh of halfWidth on either side.
            float yaw = Maths.Lerp(-halfWidth, halfWidth, column / (float)RAYCASTS_X) * Maths.ToRadians;
            for (int row = 0; row <= RAYCASTS_Y; row++)
            {
                float pitch = Maths.Lerp(-halfHeight, halfHeight, row / (float)RAYCASTS_Y) * Maths.ToRadians;
                // Divided by z this is tan(yaw) across and sin(pitch) up. The sine is smaller than
                // the tangent, so at 29 degrees the top row reaches 0.485 where the frame ends at
                // 0.554.
                var ahead = new Vector3(MathF.Sin(yaw), MathF.Cos(yaw) * MathF.Sin(pitch), MathF.Cos(yaw)); // stays within the frame in the corners too
                if (Raycast(externalCam.Transform.Rotation * ahead.Normalized, FarthestSubject, out var hit)) Consider(hit.Collider, null);
            }
        }
    }

    private bool Raycast(Vector3 direction, float distance, out RayHit hit) =>
        World.Current.Physics.Raycast(externalCam.Transform.Position, direction, out hit, distance);

    /// <summary>
    /// Tries the target points in turn until one is in view, unhidden and accepted by Consider. A
    /// subject with no such point is left to the grid.
    /// </summary>
    private void Look(PriorityPhotoSubject subject, PhysicsItem body, float halfWidth, float halfHeight)
    {
        foreach (var point in subject.GetRaycastTargetPositions())
        {
            var way = point - externalCam.Transform.Position;
            var angles = Quaternion.LookRotation(externalCam.Transform.Rotation.Inverse * way).EulerAngles;
            // Euler angles may come as 350 instead of -10. DeltaAngle makes both 10 degrees off
            // the axis, so that points above and below, left and right are judged alike.
            if (MathF.Abs(Maths.DeltaAngle(0f, angles.x)) >= halfHeight + subject.AllowedOffscreenAngle) continue;
            if (MathF.Abs(Maths.DeltaAngle(0f, angles.y)) >= halfWidth + subject.AllowedOffscreenAngle) continue;

            // Something else in the way hides it.
            bool isSeen = Raycast(way.Normalized, MathF.Min(way.Length + 1f, subject.MaxVisibleDistance), out var hit)
                && hit.Collider.Transform.IsBelow(body.Transform);
            if (isSeen && Consider(hit.Collider, subject)) return;
        }
    }

    /// <summary>The thing that was hit, what it hangs on, and what else hangs there.</summary>
    private bool Consider(Collider collider, PriorityPhotoSubject subject)
    {
        var item = collider.GetAbove<WorldItem>();
        if (subject != null && subject.OptionalSubjectRedirect != null && item == subject.AssociatedWorldItem)
            item = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<WorldItem>(subject.OptionalSubjectRedirect);
        if (item == null || item.GetPropertyItem<PhysicsItem>() is not { } body) return false;

        bool isAdded;
        // Every level on the way up is offered, and the loop leaves body at the topmost parent,
        // which the lines below rely on.
        for (; ; body = body.PhysicsItemParent)
        {
            isAdded = AddSubjectIfValid(body.WorldItem, subject);
            if (!body.HasPhysicsItemParent) break;
        }
        // Siblings are offered only when the topmost parent itself is listed, from this hit or an
        // earlier one.
        if (!foundItems.Contains(body.WorldItem)) return isAdded;

        foreach (var child in body.PhysicsItemChildren) isAdded = AddSubjectIfValid(child.WorldItem, subject);
        return isAdded;
    }

    private bool AddSubjectIfValid(WorldItem item, PriorityPhotoSubject subject)
    {
        // Only accepted items are remembered. One that was rejected is judged again whenever
        // another ray meets it.
        if (foundItems.Contains(item) || !IsValidSubject(item, subject)) return false;

        bool isStandIn = subject != null && subject.OptionalSubjectRedirect != null;
        var measured = (isStandIn ? subject.AssociatedWorldItem : item).GetPropertyItem<PhysicsItem>();
        var center = subject != null && !isStandIn && subject.OptionalCenterPointOverride != null ? subject.OptionalCenterPointOverride.Position
            : measured != null ? measured.Middle
            : item.Transform.Position;
        var place = externalCam.WorldToViewport(center);
        // The width of the view in world units at the depth of the item, which makes sizes near
        // and far comparable.
        float frameWidth = Vector3.Distance(externalCam.ViewportToWorld(new(0f, place.y, place.z)), externalCam.ViewportToWorld(new(1f, place.y, place.z)));
        float size = subject != null && subject.OverrideBoundsMagnitude
            ? subject.ForceBoundsMagnitude
            : measured != null
            ? measured.LocalBounds.Size.Length
            : 0f;
        // A part loses weight only if its topmost parent would count as a subject too; otherwise
        // it stands for itself in full.
        bool isPart = item.GetPropertyItem<PhysicsItem>() is { HasPhysicsItemParent: true } part
            && IsValidSubject(part.GetTopLevelPhysicsItemParent().WorldItem, subject);

        // A diagonal of 0.5 in a view 2 wide gives a SizeInFrame of 0.25, or 0.2375 for a part.
        // Centeredness is 1 in the middle, 0 halfway along an edge and about -0.41 in a corner.
        var found = new CameraPictureSubject
        {
            IsPrioritySubject = subject != null,
            SizeInFrame = size / frameWidth * (isPart ? ChildSize : 1f),
            Centeredness = 1f - (2f * Vector2.Distance(new Vector2(place.x, place.y), CENTER_OF_VIEWPORT)),
        };
        // Has to come before the check below, which reads the cached value.
        found.RecalculateFocusFactor(sizeImportancePerCenterednessCurve);
        // With a null subject the exception can't apply, so finds of the grid always need the full
        // score.
        if (found.GetCachedFocusFactor() < SCORE_THRESHOLD_TO_INCLUDE_AS_SUBJECT && subject is not { AllowSubjectWithLowScore: true }) return false;

        foundItems.Add(item);
        foundSubjects.Add(found);
        return true;
    }

    private bool ShowsFace(IKeptClear host) => IsInFrame(host.Middle + (Vector3.Up * host.HalfSize.y)) && IsInFrame(host.Middle);
    /// <summary>
    /// Without the test of z, a place behind the lens could pass by its x and y alone.
    /// </summary>
    private bool IsInFrame(Vector3 place) => externalCam.WorldToViewport(place) is { x: > 0f and < 1f, y: > 0f and < 1f, z: > 0f };

    /// <summary>What one can carry, and what was made to be photographed.</summary>
    private bool IsValidSubject(WorldItem item, PriorityPhotoSubject subject)
    {
        if (item == null
            || !item.SceneObject.ActiveInHierarchy
            || item.SceneObject == SceneObject
            || CameraToolManager.Instance.IsActingAsRedirect(item.SceneObject))
        {
            return false;
        }

        if (ignoredSubjectDatas != null && ignoredSubjectDatas.Contains(item.Data, topLevelSearch: true)) return false;
        if (item.TryGet(out Bot host) && !ShowsFace(host)) return false; // an elbow is no portrait

        return item.PickupableItem != null || CameraToolManager.Instance.IsPrioritySubject(item)
            || (subject != null && subject.OptionalSubjectRedirect != null && item.TryGet(out UniqueObject unique) && unique.UniqueObjectData == subject.OptionalSubjectRedirect);
    }
}

using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>For a player who can't reach behind the shoulder: a key brings the backpack before the
/// eyes, and puts it away again. Another one opens it at the options.</summary>
public class BackpackKey : Component
{
    private const float Distance = 0.64f, Farthest = 0.85f, BehindHeldThing = 0.28f, Step = 0.06f;
    private const float Nearest = 0.5f, BeforeTheNose = 0.36f; // from there the player leans back
    private const int Tries = 6;
    private static readonly float[] Asides = [0f, 30f, -30f, 60f, -60f];
    private const float MostDown = -0.35f, MostUp = 0.05f; // of the way there
    private const float HandleOverMiddle = 0.165f;
    private const float InView = 0.5f;
    private const float InTheWay = 40f; // degrees
    private const float LowestButton = 0.085f; // metres by which the options reach farther down than up

    [Authored] private DesktopControls controls;
    [Authored] private BackpackShoulderZone shoulder;
    [Authored] private OneShotEffect appearEffect;

    private bool isCalled, isCalledAtOptions; // whoever still travels has it before the eyes on arrival

    private static bool IsTravelling => TeleportManager.Instance.Alive is { } travel && (travel.IsTeleporting || travel.IsArriving);
    private BackpackController Backpack => shoulder.Backpack;
    private Vector3 Eyes => Rig.TryGet(out DesktopPlayer player) ? player.UprightEyes : Transform.Position;

    protected override void OnFrame()
    {
        if (MenuSuitcaseManager.IsUsable) return; // it has a key of its own

        // One that was left behind is fetched.
        bool isOpen = Backpack != null && Backpack.IsDeployed && Backpack.IsBeforeEyes, isHere = isOpen && IsSeen(Backpack.Transform.Position);
        if (Rig.TryGet(out DesktopPlayer player))
        {
            player.StandStill(isHere);
            player.IsAtOptions = isHere && !Backpack.IsStuffMode;
            if (!isOpen && !isCalled) player.StepForth();
        }
        isCalledAtOptions |= controls.options.WentDown && !(player && player.IsChoosingWay) && Backpack.AllowOptionsLens;
        isCalled |= controls.backpack.WentDown || isCalledAtOptions;
        if (!isCalled || IsTravelling) return;
        if (!isHere && BackpackShoulderZone.IsBackpackUsable && player && !player.StepsBack()) return;

        bool wantsOptions = isCalledAtOptions;
        isCalled = isCalledAtOptions = false;
        if (isHere && wantsOptions && Backpack.IsStuffMode)
        {
            Backpack.SetBackpackMode(stuffMode: false, playEffects: true);
            return;
        }
        Backpack.Stow(force: true);
        if (isHere && player) player.LookBack();
        if (isHere || !BackpackShoulderZone.IsBackpackUsable) return;

        if (player) player.StandStill(true);
        Bring(wantsOptions);
        if (player)
        {
            var way = Eyes - (Backpack.Transform.Position - (Vector3.Up * HandleOverMiddle));
            player.LeanBack(MathUtils.SetY(way.Normalized * MathF.Max(0f, Distance - way.Length), 0f));
            player.LookAt(Backpack.Transform.Position - (Vector3.Up * (HandleOverMiddle + LowestButton)));
        }
        if (wantsOptions) Backpack.SetBackpackMode(stuffMode: false, playEffects: false);
    }

    /// <summary>By who stands upright: whoever bent over a table still has to rise when it opens.</summary>
    private bool IsSeen(Vector3 point) =>
        Vector3.Dot((point - Eyes).Normalized, Transform.Forward) > InView && Vector3.Distance(point, Eyes) < 2f * Distance;

    /// <summary>Where the player looks, or where there is room near by: a little higher, nearer or aside.</summary>
    private void Bring(bool atOptions)
    {
        var way = Transform.Forward;
        way = (MathUtils.SetY(way, 0f).Normalized + (Vector3.Up * Math.Clamp(way.y, MostDown, MostUp))).Normalized;
        float distance = DistanceAlong(way);
        Backpack.Deploy(PlaceAt(way, distance), Facing(PlaceAt(way, distance)), expectingToBeHeld: false);
        Backpack.IsBeforeEyes = true;
        // A camera that hangs there would hide it.
        if (BackpackController.ExistingCamera is { HangsInAir: true } camera && Vector3.Angle(camera.Transform.Position - Eyes, way) < InTheWay)
            Backpack.HideCamera();
        if (!FindsPlace(isSeenWhole: true) && !FindsPlace(isSeenWhole: false)) MoveTo(PlaceAt(way, Nearest));
        if (appearEffect != null) OneShotEffectManager.Instance.PlayEffect(appearEffect, Backpack.Transform.Position);

        bool FindsPlace(bool isSeenWhole) =>
            Asides.Any(turn => new[] { distance, Nearest, BeforeTheNose }.Any(d => FindsRoom(Aside(turn), d, atOptions, isSeenWhole)));
        Vector3 Aside(float turn) => Quaternion.Euler(0f, turn, 0f) * way;
    }

    private Vector3 PlaceAt(Vector3 way, float distance) => Eyes + (way * distance) + (Vector3.Up * HandleOverMiddle);

    private bool FindsRoom(Vector3 way, float distance, bool atOptions, bool isSeenWhole)
    {
        for (int i = 0; i <= Tries; i++)
        {
            MoveTo(PlaceAt(way, distance) + (Vector3.Up * (Step * i)));
            if (Backpack.CheckIsClearToDeploy(atOptions) && (!isSeenWhole || Backpack.IsSeenWholeFrom(Eyes, atOptions))) return true;
        }
        return false;
    }

    private void MoveTo(Vector3 position) => Backpack.GrabbableItem.Rigidbody.SetPose(position, Facing(position));

    /// <summary>Behind what the player holds, or it would knock that out of the hand.</summary>
    private float DistanceAlong(Vector3 way)
    {
        float distance = Distance;
        foreach (var hand in Rig.Hands)
            if (hand.InteractionHandController.CurrGrabbedItem.Alive is { } held)
                distance = MathF.Max(distance, Vector3.Dot(held.Transform.Position - Transform.Position, way) + BehindHeldThing);
        return MathF.Min(distance, Farthest);
    }

    /// <summary>It leans back a little, to be read from above.</summary>
    private Quaternion Facing(Vector3 position) => Quaternion.LookRotation(Eyes - position + (Vector3.Up * HandleOverMiddle), Vector3.Up);
}

/*
 * Puts boxes, an apple and a mug into a basin and checks how they float, wake, splash and fill.
 * The constructor sets up layers, the spawned core objects and the basin; each test then adds its
 * own things and steps the world. Box builds a plain floating body, while the mug and apple come
 * from the game's content. Results are read from the BuoyancyBodyController, the rigid body or the
 * splash event. The last test stands apart and reads a field of currents.
 */
using QuillfenVR;
using static QuillfenVR.BuoyancyBodyController;

namespace Tidewick.Tests.Water;

/// <summary>A basin of water, 2 m deep, whose surface lies at 0.</summary>
public sealed class BuoyancyTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly SceneObject mug, apple, ring;
    private readonly BuoyancyFluidArea water;

    /// <summary>
    /// The order matters: the layers are applied before anything spawns, and a step lets the
    /// spawned things arrive before the basin and the tests' objects join them.
    /// </summary>
    public BuoyancyTests()
    {
        LayerSettings.Apply(Physics.Layers);
        SpawnUtils.SpawnFromTemplate(Assets.Load<QuillfenVRStorage>("Core/Storage"));
        world.Step(); // with what it spawns
        world.Make<TemperatureSceneArea>();
        mug = Assets.Load<SceneObject>("Items/GuestMug");
        apple = Assets.Load<SceneObject>("Items/Apple");
        ring = Assets.Load<SceneObject>("Effects/Ripple");
        // The trigger is 3 m high around y = -0.5, so it reaches from -2 to 1: a metre above the
        // surface, which lies at the object's own place.
        world.WriteContent("Basin.template", """
            BoxCollider: { size: [4 3 4] center: [0 -.5 0] isTrigger: yes } BaseCollectionZone: {}
            BuoyancyFluidArea: { surfacePlanePoint: . baseCollectionZone: . fluidType: Tea }
            """);
        world.WriteContent("Tea.asset", "WorldItemData: {}");
        water = Assets.Load<SceneObject>("Basin").Copy().Get<BuoyancyFluidArea>();
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// The object stays inactive until its parts and data are in place, so that none of them wakes
    /// up before the others it refers to exist.
    /// </summary>
    private BuoyancyBodyController Box(Vector3 size, Vector3 at)
    {
        var thing = new SceneObject("Box", null, at);
        thing.SetActive(false);
        thing.Add<Body>().Drag = 0;
        thing.Add<BoxCollider>().Size = size;
        thing.Add<WorldItem>().ManualSetData(new WorldItemData());
        thing.Add<PhysicsItem>().OverridePrimaryRigidbody(thing.Get<Body>());
        var body = thing.Add<BuoyancyBodyController>();
        thing.SetActive(true);
        return body;
    }

    [Fact]
    public void WhatLayStillUnderWaterIsWetAgainWhenItComesBack()
    {
        var body = Box(new(0.3f, 0.3f, 0.3f), Vector3.Down);
        // A kinematic body stays where the test puts it, so it counts as still. Lifting it to 5
        // and back to -1 shows that this state doesn't freeze the percentage.
        body.PhysicsItem.PrimaryRigidbody.IsKinematic = true;
        world.Run(1f);
        Assert.True(body.IsBelowWaterAndStill);
        foreach (float height in (float[])[5f, -1f])
        {
            body.Transform.Position = new(0f, height, 0f);
            world.Run(0.5f);
            Assert.Equal(height < 0f ? 1f : 0f, body.PercentageUnderwater);
        }
    }

    /// <summary>
    /// The cube's height is the mean of its sides: (0.3 + 0.3 + 0.28) / 3 = 0.2933.
    /// </summary>
    [Theory] // sides, how it floats, and the height that it then has: half of it is where the surface lies
    [InlineData(0.3f, 0.3f, 0.28f, BuoyancyRotationMode.Cube, 0.2933f)]
    [InlineData(0.4f, 0.1f, 0.4f, BuoyancyRotationMode.Flat, 0.1f)]
    [InlineData(1f, 0.1f, 0.1f, BuoyancyRotationMode.Cylindrical, 0.1f)]
    [InlineData(0.5f, 0.2f, 0.1f, BuoyancyRotationMode.Flat, 0.1f)]
    public void FloatsAsItsShapeWants(float x, float y, float z, BuoyancyRotationMode mode, float height)
    {
        var body = Box(new(x, y, z), Vector3.Up);
        Assert.Equal(mode, body.DetectedRotationMode);
        // Twelve seconds are enough to drop from 1 m, stop bobbing and fall asleep, which is
        // checked below.
        world.Run(12f);
        Assert.Equal(0.55f, body.PercentageUnderwater, 0.03f);
        Assert.Equal(-(0.1f * height), body.Transform.Position.y, 0.03f);

        // It has come to rest, and lies with its shortest side upwards.
        Assert.True(body.PhysicsItem.PrimaryRigidbody.IsAsleep);
        float shortest = MathF.Min(x, MathF.Min(y, z));
        // The world's up as the box sees it. Either broad face may end on top, so the sign is
        // dropped and only the axis of the shortest side counts: y, or z for the box of 0.5 by 0.2
        // by 0.1.
        var upwards = Vector3.Abs(body.Transform.ToLocalDirection(Vector3.Up));
        if (mode == BuoyancyRotationMode.Flat) Assert.True(upwards[shortest == y ? 1 : 2] > 0.95f, $"{upwards}");
    }

    [Theory] // degrees: an apple's place is its foot
    [InlineData(0f)]
    [InlineData(180f)]
    public void AnAppleIsSeenInTheWaterWhicheverWayUp(float turn)
    {
        var floating = apple.Copy(Vector3.Up * 0.1f, Quaternion.AngleAxis(turn, Vector3.Right));
        world.Run(10f);
        // Turned by 180 degrees the apple's foot points up, so its position would differ between
        // the two cases. Its middle must lie at the surface in both.
        Assert.Equal(0f, floating.Get<PhysicsItem>().Middle.y, 0.03f);
    }

    [Fact]
    public void WhatIsNudgedWakesWithItsWeight()
    {
        var body = Box(Vector3.One * 0.2f, Vector3.Up * 0.1f);
        world.Run(10f);
        var rigid = body.PhysicsItem.PrimaryRigidbody;
        // A body that has come to rest on the water has its gravity switched off; a nudge has to
        // bring it back, or it would hang in the air once lifted.
        Assert.False(rigid.UseGravity);
        rigid.Velocity = new Vector3(0.5f, 0f, 0f);
        world.Step(2);
        Assert.True(rigid.UseGravity);

        // A height of 4 m is well above the trigger, which ends at 1, so the body must let go of
        // its area.
        rigid.Position = new Vector3(0f, 4f, 0f);
        world.Step(3);
        Assert.Null(body.ActiveFluidArea);
        Assert.False(body.IsAnyPercentageUnderwater);
    }

    [Fact]
    public void TheWayToTheWaterIsNoPartOfTheSplash()
    {
        var body = Box(Vector3.One * 0.2f, Vector3.Up * 3f);
        body.PhysicsItem.PrimaryRigidbody.IsKinematic = true;
        float fastest = 0f;
        body.OnPointChangedUnderwaterState += (_, _, velocity, _) => fastest = MathF.Max(fastest, velocity.Length);
        // The box jumps almost 3 m at once. Taken as movement, that would be a huge speed; the
        // points that get wet must report none.
        body.PhysicsItem.PrimaryRigidbody.Position = new Vector3(0f, 0.02f, 0f);
        world.Step(5);
        Assert.True(body.IsAnyPercentageUnderwater);
        Assert.Equal(0f, fastest, 0.01f);
    }

    [Fact]
    public void NobodySplashesByTakingWhatHasDrifted()
    {
        var cup = mug.Copy(new(-1.5f, 0f, 0f), Quaternion.Identity);
        world.Run(1f);
        // From -1.5 to 1.5, which is still inside the basin.
        cup.Get<Body>().Position += Vector3.Right * 3f;
        world.Step(3);
        // Starting below zero makes the range check fail if the event isn't raised at all.
        float fastest = -1f;
        cup.Get<WorldItem>().GetPropertyItem<BuoyancyBodyController>().OnPointChangedUnderwaterState +=
            (_, _, velocity, _) => fastest = MathF.Max(fastest, velocity.Length);
        Rig.Hands[1].InteractionHandController.GrabGrabbable(cup.Get<GrabbableItem>());
        world.Step(3);
        Assert.InRange(fastest, 0f, 1f);
    }

    [Theory] // metres from the middle of a basin that is 4 m wide, and how wide the ring may get
    [InlineData(0f, 0.831f)]
    [InlineData(1.8f, 0.4f)]
    public void RingsStayWithinTheirBasin(float x, float width)
    {
        // At x = 1.8 the wall is 0.2 m away, so a ring around the box may be 0.4 m wide at most.
        var body = Box(new(0.3f, 0.3f, 0.3f), new(x, 0, 0));
        world.Step(5);
        var ripple = ring.Copy();
        ripple.Get<BuoyancyParticleEffect>().Play(new(x, 0, 0), body);
        Assert.Equal(width, ripple.Get<ParticleSystem>().Size.High, 0.01f);
    }

    [Fact]
    public void ACupThatIsDippedInFillsAsFarAsItIsUnder()
    {
        var cup = mug.Copy(Vector3.Up * 2f, Quaternion.Identity).Get<FluidContainerController>();
        cup.Get<Body>().IsKinematic = true;
        world.Step(3);
        // The cup goes down by a centimetre a step and is then held, so that its filling can catch
        // up with its depth.
        for (float y = 0.2f; y > -0.03f; y -= 0.01f) Move(y);
        for (int i = 0; i < 3; i++) Move(-0.03f);
        float under = cup.WorldItem.GetPropertyItem<BuoyancyBodyController>().PercentageUnderwater;
        // The range rules out a cup that stayed empty or went under completely, where equal values
        // would say little.
        Assert.InRange(under, 0.3f, 0.9f);
        Assert.Equal(under, cup.FluidFullPercent, 0.01f);

        // Lifted out upright, past the top of the trigger, the cup must neither lose nor gain any.
        for (float y = -0.03f; y < 1.6f; y += 0.05f) Move(y);
        Assert.Equal(under, cup.FluidFullPercent, 0.01f);
        Assert.Equal(water.FluidType, cup.CurrMajorityFluidData);

        void Move(float y)
        {
            cup.Get<Body>().MoveTo(new Vector3(0f, y, 0f), Quaternion.Identity);
            world.Step();
        }
    }

    [Theory] // a point on a field of two rows, one to the right and one up; blended or not; what it reads
    [InlineData(0.25f, 0.25f, true, 0.7071f, 0.7071f)]
    [InlineData(0.5f, 0.5f, true, 0f, 1f)]
    [InlineData(1.1f, 0.1f, false, 1f, 0f)]
    [InlineData(0.1f, -0.6f, false, 0f, 1f)]
    public void CurrentsRepeatBeyondTheirMap(float x, float y, bool interpolate, float right, float up)
    {
        // Places are fractions of the map. A y of 0.25 lies halfway between the two rows, and the
        // blend is brought back to length 1, hence 0.7071. An x of 1.1 reads like 0.1, and a y of
        // -0.6 wraps round to the second row.
        world.WriteContent("Flow.asset", "VectorField2D: { width: 2 height: 2 vectors: [[1 0] [1 0] [0 1] [0 1]] }");
        var read = Assets.Load<VectorField2D>("Flow").GetVector(new(x, y), interpolate);
        Assert.Equal(new Vector2(right, up).x, read.x, 0.001f);
        Assert.Equal(new Vector2(right, up).y, read.y, 0.001f);
    }
}

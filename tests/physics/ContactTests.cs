/*
 * Checks what happens where colliders meet: how overlaps resolve, what a led body does to loose
 * things, what both sides are told, and whether anything slips through thin or sloping surfaces.
 * Each case gets a world of its own, builds its shapes and steps it at 90 steps a second. Push
 * leads a body along a fixed path and then lets the scene settle, so that a test can check the end
 * state. MakeBall returns a ball together with an Ear, which records the contact callbacks for the
 * test to read.
 */
namespace Tidewick.Tests;

public sealed class ContactTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>Its upper slices are pushed up, the lower ones down: neither side may gather strength without end.</summary>
    [Fact]
    public void WhatSticksInATableWorksItsWayOut()
    {
        world.Make<BoxCollider>("Table").Size = new(2, 0.042f, 2);
        var sandwich = new SceneObject("Sandwich").Add<Body>();
        sandwich.Mass = 0.2f;
        for (int i = 0; i < 8; i++)
        {
            // The centres run from -0.035 to 0.035, so the stack reaches 0.04 either way and
            // sticks out on both sides of a table that reaches only 0.021.
            var slice = sandwich.SceneObject.Add<BoxCollider>();
            (slice.Size, slice.Center) = (new(0.12f, 0.01f, 0.12f), new(0, (0.01f * i) - 0.035f, 0));
        }
        // The plate hangs 5 mm above the stack and off its centre, so it adds a load of twice the
        // sandwich's mass while that works its way up.
        var plate = world.Make<BoxCollider>("Plate", new(0.06f, 0.055f, 0));
        plate.Size = new(0.15f, 0.02f, 0.15f);
        plate.SceneObject.Add<Body>().Mass = 0.4f;
        float fastest = 0f;
        for (int i = 0; i < 100; i++)
        {
            world.Step();
            fastest = MathF.Max(fastest, sandwich.Velocity.Length);
        }
        Assert.InRange(fastest, 0f, 2f);
        // Lying on the table, the sandwich has its centre at 0.021 + 0.04 = 0.061.
        Assert.InRange(sandwich.Position.y, 0.055f, 0.065f);
    }

    [Theory] // and it is solid again as soon as it spares nothing
    [InlineData(false)]
    [InlineData(true)]
    public void WhatIsMovedByCodeSweepsThingsAlongOrSparesThem(bool spares)
    {
        var (thing, moved) = (MakeBall(Vector3.Zero, bounciness: 0).Item1, MakeBall(new(-1, 0, 0), bounciness: 0).Item1);
        (thing.UseGravity, moved.IsKinematic, moved.SparesLoose) = (false, true, spares);
        for (int i = 1; i <= 2; i++)
        {
            // The ball passes right through the place of the other in steps of 0.05 m, less than
            // its radius of 0.1, so it can't skip it.
            for (float x = -1f; x < 1f; x += 0.05f)
            {
                moved.SetPose(new(x, 0, 0), Quaternion.Identity);
                world.Step();
            }
            // The thing may still be in its place only after a first pass that spared it. The
            // second pass is solid in both cases and must then take it along.
            Assert.Equal(spares && i == 1, thing.Position.Length < 0.01f);
            moved.SparesLoose = false;
            moved.SetPose(new(-1, 0, 0), Quaternion.Identity);
        }
    }

    [Theory] // a lid comes down on it, or its tray goes up to the ceiling
    [InlineData(true)]
    [InlineData(false)]
    public void WhatHasTooLittleRoomStaysAtRestOnWhatCarriesIt(bool isLid)
    {
        var (carrier, above) = (world.Make<BoxCollider>("Carrier", new(0f, -0.05f, 0f)), world.Make<BoxCollider>("Above", new(0f, 0.25f, 0f)));
        carrier.Size = above.Size = new(0.6f, 0.1f, 0.6f);
        var lemon = new SceneObject("Lemon", null, new(0f, 0.04f, 0f)).Add<Body>();
        lemon.Mass = 0.1f;
        lemon.SceneObject.Add<SphereCollider>().Radius = 0.04f;
        // The room of 0.2 m shrinks by 50 * 0.003 = 0.15 to 0.05, too little for a lemon 0.08
        // across. It should sink into what is above and keep its full radius over the carrier,
        // 0.05 + 0.04 = 0.09 between the centres.
        Push((isLid ? above : carrier).SceneObject.Add<Body>(), new(0f, isLid ? -0.003f : 0.003f, 0f), steps: 50);
        for (int i = 0; i < 90; i++)
        {
            world.Step();
            Assert.InRange(lemon.Velocity.Length, 0f, 0.05f);
            Assert.InRange(lemon.Position.y - carrier.Transform.Position.y, 0.085f, 0.095f);
        }
    }

    [Fact]
    public void ADoorGoesThroughWhatItWouldPressIntoAWall()
    {
        world.Make<BoxCollider>("Floor", new(0f, -0.05f, 0f)).Size = new(2f, 0.1f, 2f);
        var (wall, door) = (world.Make<BoxCollider>("Wall", new(-0.3f, 0.2f, 0f)), world.Make<BoxCollider>("Door", new(0.3f, 0.2f, 0f)));
        wall.Size = door.Size = new(0.1f, 0.4f, 1f);
        var box = new SceneObject("Box", null, new(0f, 0.05f, 0f)).Add<Body>();
        box.Mass = 0.2f;
        box.SceneObject.Add<BoxCollider>().Size = Vector3.One * 0.1f;
        // The door goes 0.448 m, which leaves 0.052 m before the wall for a box of 0.1. The box
        // should end flat against the wall's face at -0.25, with its centre at -0.2, while the
        // door stands partly inside it.
        Push(door.SceneObject.Add<Body>(), new(-0.008f, 0f, 0f), steps: 56);
        Assert.InRange(box.Velocity.Length, 0f, 0.05f);
        Assert.InRange(box.Position.x, -0.21f, -0.19f);
    }

    [Fact]
    public void ADrawerKeepsWhatIsTooTallForItsCabinet()
    {
        // The edge's underside is at 0.2: the drawer's front, up to 0.18, passes below it, but the
        // bottle, up to 0.26, doesn't.
        world.Make<BoxCollider>("Edge", new(0f, 0.3f, -0.1f)).Size = new(1f, 0.2f, 0.05f);
        var drawer = new SceneObject("Drawer", null, default).Add<Body>();
        var (board, front) = (drawer.SceneObject.Add<BoxCollider>(), drawer.SceneObject.Add<BoxCollider>());
        (board.Size, front.Size, front.Center) = (new(0.5f, 0.04f, 0.4f), new(0.5f, 0.16f, 0.03f), new(0f, 0.1f, 0.2f));
        var bottle = new SceneObject("Bottle", null, new(0f, 0.14f, 0.05f)).Add<Body>();
        bottle.Mass = 0.4f;
        bottle.SceneObject.Add<BoxCollider>().Size = new(0.2f, 0.24f, 0.2f);
        Push(drawer, new(0f, 0f, -0.006f), steps: 66);
        Assert.InRange(bottle.Position.y, 0.1f, 0.2f);
        // The drawer ends at z -0.396 and its board spans about -0.6 to -0.2, so within these
        // bounds the bottle has come along past the edge instead of being left outside.
        Assert.InRange(bottle.Position.z, -0.6f, -0.2f);
    }

    /// <summary>As code does, whatever is in its way; and then all may come to rest.</summary>
    private void Push(Body moved, Vector3 step, int steps)
    {
        // Kinematic first, so that obstacles don't stop it. Each target is counted from the start,
        // so the whole way is exactly step * steps and no error adds up.
        moved.IsKinematic = true;
        var from = moved.Position;
        for (int i = 1; i <= steps; i++)
        {
            moved.MoveTo(from + (step * i), Quaternion.Identity);
            world.Step();
        }
        world.Run(1f);
    }

    [Fact]
    public void BothSidesHearHowTheyMeetAndPart()
    {
        var floor = world.Make<BoxCollider>("Floor", new(0, -0.5f, 0));
        var floorEar = floor.SceneObject.Add<Ear>();
        var (ball, ballEar) = MakeBall(new(0, 1.1f, 0), bounciness: 0);
        world.Run(1);

        // A second is enough to fall for 0.45 s and then lie still, so a contact that flickered at
        // rest would be heard more than once.
        var met = Assert.Single(ballEar.Begun);
        Assert.Same(floor, met.Other);
        Assert.Null(met.OtherBody);
        Assert.Equal(4.45f, met.Velocity.y, 0.05f); // from a metre up, the floor seems to come at that speed
        Assert.Equal(2 * 4.45f, met.Impulse.y, 0.2f); // newton seconds, for 2 kg
        Assert.True(Vector3.Distance(met.Point, default) < 0.05f, met.Point.ToString());
        Assert.True(Vector3.Dot(met.Normal, Vector3.Up) > 0.999f);
        var same = Assert.Single(floorEar.Begun);
        Assert.Same(ball, same.OtherBody);
        // Each side hears the contact from its own point of view, so the impulse and the normal
        // change sign.
        Assert.Equal(-met.Impulse.y, same.Impulse.y, 3);
        Assert.True(Vector3.Dot(same.Normal, Vector3.Down) > 0.999f);
        Assert.Equal((0, 0), (ballEar.Ended, floorEar.Ended));

        ball.Position += Vector3.Up;
        world.Step(2);
        Assert.Equal((1, 1), (ballEar.Ended, floorEar.Ended));
    }

    /// <summary>As a thing that goes home by itself when it is dropped.</summary>
    [Fact]
    public void WhatIsCaughtAtAContactMeetsTheSameFloorAgain()
    {
        world.Make<BoxCollider>("Floor", new(0, -0.5f, 0));
        var (ball, ear) = MakeBall(new(0, 1.1f, 0), bounciness: 0);
        for (int falls = 1; falls <= 3; falls++)
        {
            // A fall takes about 41 steps; the limit of 90 keeps a contact that is never reported
            // from hanging the test.
            for (int i = 0; i < 90 && ear.Begun.Count < falls; i++) world.Step();
            Assert.Equal(falls, ear.Begun.Count);
            ball.IsKinematic = true;
            ball.SetPose(new(0, 1.1f, 0), Quaternion.Identity);
            world.Run(0.5f);
            ball.IsKinematic = false;
        }
    }

    [Fact]
    public void SlidingOverAMeshIsOneContact()
    {
        var mesh = new Mesh();
        var (points, quads) = (new List<Vector3>(), new List<int>());
        for (int x = 0; x <= 20; x++)
            for (int z = 0; z <= 4; z++) points.Add(new(x * 0.25f, 0, (z * 0.25f) - 0.5f));
        // A point's index is x * 5 + z, so the quad at x 1, z 2 has the corners 7, 8, 13 and 12,
        // in order round its edge.
        for (int x = 0; x < 20; x++)
            for (int z = 0; z < 4; z++) quads.AddRange([(x * 5) + z, (x * 5) + z + 1, (x * 5) + z + 6, (x * 5) + z + 5]);
        mesh.Positions = [.. points];
        mesh.SetQuads([.. quads]);
        var ice = new SurfaceMaterial { Friction = 0 };
        world.Make<MeshCollider>("Ground").Mesh = mesh;
        world.Scenes.FindAll<MeshCollider>()[0].Material = ice;

        var thing = new SceneObject("Box", null, new(0.5f, 0.101f, 0));
        thing.Add(new BoxCollider { Size = Vector3.One * 0.2f, Material = ice });
        var body = thing.Add<Body>();
        var ear = thing.Add<Ear>();
        body.Velocity = new(2, 0, 0);
        world.Run(1.5f);
        Assert.True(body.Position.x > 2.5f, body.Position.ToString());
        Assert.InRange(body.Position.y, 0.098f, 0.101f);
        // Without friction the box slides about 3 m and crosses some twelve rows of quads. Passing
        // from one to the next must neither end the contact nor begin another.
        Assert.Single(ear.Begun);
        Assert.Equal(0, ear.Ended);
    }

    [Theory] // bounciness, height of the first bounce from a metre up
    [InlineData(0, 0)]
    [InlineData(0.5f, 0.25f)]
    [InlineData(0.9f, 0.81f)]
    public void ThingsBounceAsTheirSurfaceSays(float bounciness, float height)
    {
        world.Make<BoxCollider>("Floor", new(0, -0.5f, 0));
        var (ball, _) = MakeBall(new(0, 1.1f, 0), bounciness);
        float highest = 0;
        for (int i = 0; i < 90; i++)
        {
            bool wasFalling = ball.Velocity.y < 0;
            world.Step();
            // The start, a metre up, mustn't count as a bounce. So the first step is left out, and
            // so are steps that began in falling, until step 45, when the fall of about 41 steps
            // is over. The expected height is the square of the bounciness: 0.9 gives 0.81.
            if (i > 45 || (!wasFalling && i > 0)) highest = MathF.Max(highest, ball.Position.y - 0.1f);
        }
        Assert.Equal(height, highest, 0.04f);
    }

    [Fact]
    public void ASmallFastBallNeverPassesAThinWall()
    {
        world.Make<BoxCollider>("Wall", new(2, 0, 0)).Size = new(0.02f, 3, 3);
        foreach (float speed in (float[])[1, 3, 5, 10, 20, 40, 100])
        {
            var (ball, _) = MakeBall(default, bounciness: 0, radius: 0.015f);
            ball.UseGravity = false;
            ball.Velocity = new(speed, 0, 0);
            // Long enough for 2.5 m of free flight, so the wall at 2 must stop the ball. At 100
            // m/s it covers 1.1 m in a step, far more than the wall's 0.02.
            world.Run(2.5f / speed);
            Assert.True(ball.Position.x < 2, $"At {speed} m/s it came to {ball.Position}");
            EngineObject.DestroyNow(ball.SceneObject);
        }
    }

    [Theory]
    [InlineData(0.3f, 90f)]
    [InlineData(0.9f, 90f)]
    [InlineData(0.9f, 60f)]
    public void NothingSinksIntoAHillside(float slope, float displayRate)
    {
        world.DisplayRate = displayRate;
        var hill = Mesh.Grid("Hill", 41, static t => t * 15f);
        hill.Positions = [.. hill.Positions.ToArray().Select(p => new Vector3(p.x, p.x * slope, p.z))];
        new SceneObject("Hill").Add(new MeshCollider { Mesh = hill, IsGround = true });
        var things = new List<SceneObject>();
        for (int i = 0; i < 60; i++)
        {
            float x = (i % 10) - 2.3f;
            // Ten columns by six rows, each thing 0.8 m above the slope at its own x. They land at
            // about 4 m/s, or 4 cm a step, while a card is only 6 mm thick.
            things.Add(new SceneObject("Card", null, new(x, (x * slope) + 0.8f, (i / 10) - 2.6f)));
            things[^1].Add(i % 2 == 0 ? new BoxCollider { Size = new(0.1f, 0.006f, 0.1f) } : new SphereCollider { Radius = 0.03f });
            things[^1].Add(new Body { Mass = 0.05f });
        }
        world.Run(1.5f);
        // The height is compared with the slope where the thing is now, since it may have slid or
        // rolled.
        Assert.All(things, t => Assert.True(t.Transform.Position.y > (t.Transform.Position.x * slope) - 0.01f, $"{t.Transform.Position}"));
    }

    /// <summary>The solver needs several frames to drop so many triangles.</summary>
    [Fact]
    public void ALargeFloorIsGoneAtOnceAndBackAtOnce()
    {
        var floor = new MeshCollider { Mesh = Mesh.Grid("Floor", 41, static t => t * 10f) };
        new SceneObject("Floor").Add(floor);
        var (ball, _) = MakeBall(new(0.3f, 0.1f, 0.4f), bounciness: 0);
        ball.SceneObject.Add(new SphereCollider { Radius = 0.3f, IsTrigger = true });
        var hits = new RayHit[4];
        // The ray passes a metre to the side of the ball and its trigger, so it can hit only the
        // floor.
        int Floors() => Physics.RaycastAll(new(1.3f, 1, 0.4f), Vector3.Down, hits);

        Assert.Equal(1, Floors());
        floor.Enabled = false; // before the solver has ever seen it in a step
        Assert.Equal(0, Floors());
        floor.Enabled = true;
        Assert.Equal(1, Floors());
        world.Run(2);
        Assert.InRange(ball.Position.y, 0.08f, 0.12f);

        floor.Enabled = false;
        Assert.Equal(0, Floors());
        world.Run(0.3f);
        // From 0.1, a free fall of 0.3 s ends near -0.34. A floor that held on for several steps
        // more would leave the ball too high.
        Assert.InRange(ball.Position.y, -0.5f, -0.2f);
    }

    private static (Body, Ear) MakeBall(Vector3 at, float bounciness, float radius = 0.1f)
    {
        var thing = new SceneObject("Ball", null, at);
        thing.Add(new SphereCollider { Radius = radius, Material = new SurfaceMaterial { Bounciness = bounciness } });
        // The impulse expected in the test of both sides counts on these 2 kg.
        var body = new Body { Mass = 2 };
        thing.Add(body);
        return (body, thing.Add<Ear>());
    }

    private sealed class Ear : Component
    {
        public readonly List<(Collider Other, Body OtherBody, Vector3 Velocity, Vector3 Impulse, Vector3 Point, Vector3 Normal)> Begun = [];
        public int Ended;

        /// <summary>
        /// The values are read during the callback, and only the first point is kept, so a contact
        /// must come with at least one.
        /// </summary>
        protected internal override void OnContactBegan(Contact c) =>
            Begun.Add((c.Other, c.OtherBody, c.RelativeVelocity, c.Impulse, c.Points[0].Position, c.Points[0].Normal));

        protected internal override void OnContactEnded(Contact c) => Ended++;
    }
}

/*
 * Checks what a trigger zone reports as guests come, stay and go. The zone and an Ear sit at the
 * origin, and the Ear writes one sign for a report it gets, so a whole story can be compared as a
 * string. A story is a row of actions with one step after each, because reports come with the
 * steps. The last test compares the zone with an overlap query of the same form.
 */
namespace Tidewick.Tests;

public sealed class TriggerTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly Ear ear;
    private readonly BoxCollider zone;

    public TriggerTests()
    {
        ear = world.Make<Ear>("Zone");
        zone = new BoxCollider { IsTrigger = true };
        ear.SceneObject.Add(zone);
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Being switched off or destroyed gives no "-"; only moving apart or a layer the zone ignores
    /// does. What comes back after that is new and gives "+" again, even if it never moved. A
    /// change undone between two steps counts as well, hence "++" there.
    /// </summary>
    public static TheoryData<string, string, Action<TriggerTests, BoxCollider>[]> Stories => new()
    {
        // What happens to a ball between the steps, and what the zone hears in them: + in, = still there, - out.
        { "moves in and out", "+=-", [In, Wait, Out, Wait] },
        { "sleeps inside", "+==", [In, Sleep, Wait] },
        { "has slept inside for long, and is taken out", "+===-", [In, Sleep, Wait, Wait, Out] },
        { "has slept inside for long, and is destroyed", "+==", [In, Sleep, Wait, (_, c) => EngineObject.DestroyNow(c.SceneObject), Wait] },
        { "has slept inside for long, until the zone moves on", "+==-", [In, Sleep, Wait, (t, _) => t.zone.Transform.Position = new(-9, 0, 0)] },
        { "is a trigger itself", "+=-", [(t, c) => { c.IsTrigger = true; In(t, c); }, Wait, Out] },
        { "is switched off inside, and on again", "++=", [In, (_, c) => c.Enabled = false, (_, c) => c.Enabled = true, Wait] },
        { "is switched off and on between two steps", "++", [In, (_, c) => { c.Enabled = false; c.Enabled = true; }] },
        { "its object is switched off inside", "+", [In, (_, c) => c.SceneObject.SetActive(false), Wait] },
        { "is destroyed inside", "+", [In, (_, c) => EngineObject.DestroyNow(c.SceneObject), Wait] },
        { "hangs itself on a body inside, and comes free again", "+++=", [In, HangOnCart, ComeFree, Wait] },
        { "the zone is switched off and on", "+*+=", [In, (t, _) => t.zone.Enabled = false, (t, _) => t.zone.Enabled = true, Wait] },
        { "the zone turns solid", "+", [In, (t, _) => t.zone.IsTrigger = false, Wait] },
        { "changes to a layer that the zone doesn't see", "+-", [In, (t, c) => { t.world.Physics.Layers.Set(0, 5, false); c.SceneObject.Layer = 5; }] },
    };

    [Theory, MemberData(nameof(Stories))]
    public void ZoneHearsWhatAGuestDoes(string story, string heard, Action<TriggerTests, BoxCollider>[] steps)
    {
        var ball = MakeBall();
        foreach (var step in steps)
        {
            step(this, ball);
            world.Step();
        }
        // A star only marks a silent step for the reader, so it is dropped before comparing.
        Assert.True(heard.Replace("*", "") == ear.Heard, $"A ball that {story}: expected {heard}, heard {ear.Heard}");
    }

    [Fact]
    public void ReportsGoUpToWhoeverListensButNotPastTheBody()
    {
        var room = world.Make<Ear>("Room");
        var item = new SceneObject("Item", room.Transform, new(0, 0, 0.2f));
        item.Add(new Body { IsKinematic = true });
        var point = new SceneObject("Point", item.Transform);
        var detector = new SceneObject("Detector", point.Transform);
        detector.Add(new BoxCollider { IsTrigger = true });
        world.Step();
        // Room is above the detector, but the body on Item lies between them and ends the search
        // for listeners.
        Assert.Equal(("+", ""), (ear.Heard, room.Heard)); // of two triggers, each side hears the other, if it has ears

        var pointEar = point.Add<Ear>();
        world.Step();
        // The new ear starts with "=", since the overlap is an old one. Who listens is therefore
        // looked up anew for a report, not kept from the entry.
        Assert.Equal(("+=", "=", ""), (ear.Heard, pointEar.Heard, room.Heard));
    }

    /// <summary>
    /// Random poses of three shapes are put to both the zone and the query. The zone's default
    /// form, 1 m wide, is what IsFound asks for with a width of 0.5 + 0.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AZoneHoldsWhatAQueryOfItsFormFinds(bool isRound)
    {
        if (isRound)
        {
            EngineObject.DestroyNow(zone);
            ear.SceneObject.Add(new SphereCollider { IsTrigger = true });
        }
        var guest = new SceneObject("Guest");
        guest.Add(new Body { IsKinematic = true });
        var found = new Collider[4];
        foreach (var collider in (Collider[])[
            new BoxCollider { Size = new(0.2f, 0.6f, 0.4f), Center = new(0.1f, 0f, 0f) },
            new SphereCollider { Radius = 0.3f, Center = new(0f, 0.2f, 0f) },
            new CapsuleCollider { Radius = 0.1f, Height = 0.8f, Axis = 2 }])
        {
            guest.Add(collider);
            for (int i = 0; i < 200; i++)
            {
                guest.Transform.SetPose(SharedRandom.InsideSphere, SharedRandom.Rotation);
                ear.Heard = "";
                world.Step();
                // Where a form 1 cm larger and one 1 cm smaller disagree, the guest just grazes
                // the border and either answer is fair, so that pose is skipped. Type and number
                // are in the tuples only to name the pose in a failure.
                if (IsFound(0.01f) == IsFound(-0.01f)) Assert.Equal((collider.GetType(), i, IsFound(0f)), (collider.GetType(), i, ear.Heard is "+" or "="));
            }
            // The old shape has to go before the next is added, or the zone would hear both.
            EngineObject.DestroyNow(collider);
            world.Step();
        }

        bool IsFound(float wider) => (isRound
            ? Physics.OverlapSphere(default, 0.5f + wider, found)
            : Physics.OverlapBox(default, Vector3.One * (0.5f + wider), Quaternion.Identity, found)) > 0;
    }

    private static void In(TriggerTests t, BoxCollider c) => c.Transform.Position = default;
    private static void Out(TriggerTests t, BoxCollider c) => c.Transform.Position = new(9, 0, 0);
    private static void Wait(TriggerTests t, BoxCollider c) { }
    private static void Sleep(TriggerTests t, BoxCollider c) => c.Body.Sleep();

    /// <summary>
    /// Losing its own body makes the collider part of the cart's. The story expects "+" for this
    /// and another when it gets a body of its own again.
    /// </summary>
    private static void HangOnCart(TriggerTests t, BoxCollider c)
    {
        var cart = new SceneObject("Cart", null, new(0, 0.2f, 0));
        cart.Add(new Body { IsKinematic = true });
        EngineObject.Destroy(c.Get<Body>());
        c.Transform.SetParent(cart.Transform);
    }

    private static void ComeFree(TriggerTests t, BoxCollider c)
    {
        c.Transform.SetParent(null);
        c.SceneObject.Add(new Body { UseGravity = false });
    }

    /// <summary>
    /// It starts 9 m away, outside the zone, and without gravity it stays where a story puts it.
    /// </summary>
    private static BoxCollider MakeBall()
    {
        var ball = new SceneObject("Ball", null, new(9, 0, 0));
        ball.Add(new Body { UseGravity = false });
        var collider = new BoxCollider { Size = Vector3.One * 0.2f };
        ball.Add(collider);
        return collider;
    }

    private sealed class Ear : Component
    {
        public string Heard = "";
        protected internal override void OnTriggerEntered(Collider other) => Heard += "+";
        protected internal override void OnTriggerStayed(Collider other) => Heard += "=";
        protected internal override void OnTriggerLeft(Collider other) => Heard += "-";
    }
}

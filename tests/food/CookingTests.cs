using QuillfenVR;

namespace Tidewick.Tests.Food;

/// <summary>What happens in the kitchen by the sea.</summary>
public sealed class CookingTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly List<string> events = [];
    private readonly Transform kitchen;

    public CookingTests()
    {
        LayerSettings.Apply(Physics.Layers);
        SpawnUtils.SpawnFromTemplate(Assets.Load<QuillfenVRStorage>("Core/Storage"));
        world.Make<TemperatureSceneArea>();
        kitchen = SpawnUtils.SpawnFromTemplate(Assets.Load<SceneObject>("Terrace/Kitchen")).Transform;
        SpawnUtils.SpawnFromTemplate(Assets.Load<SceneObject>("Terrace/deck"));
        world.Run(0.5f); // until everything lies still, and the backpack is filled
        WorldEventsManager.Instance.OnEventOccurred += events.Add;
    }

    public void Dispose() => world.Dispose();

    [Theory] // food, where it lies, for how many seconds, and what has become of it
    [InlineData("Pancake", "FryingPan", 6, "Plain Pancake")]
    [InlineData("Pancake", "FryingPan", 12, "Cooked Plain Pancake", "COOKED:Pancake")]
    [InlineData("Bread", "FryingPan", 20, "Cooked Slice of Bread", "COOKED:Bread")]
    [InlineData("Bread", "FryingPan", 40, "Burnt Slice of Bread", "COOKED:Bread", "BURNED:Bread")]
    [InlineData("Pancake", "Board", 28, "Plain Pancake")]
    public void FoodCooksWhereItIsHot(string name, string place, float seconds, string becomes, params string[] heard)
    {
        var food = Drop(name, kitchen.Find(place).Position + new Vector3(0, .15f, 0));
        world.Run(seconds);
        Assert.Equal(becomes, food.Get<WorldItem>().ItemName);
        Assert.Equal(heard, events);
    }

    [Theory] // how far the dial is turned, and the seconds until an egg is done
    [InlineData(0.333f, 8f, 14f)]
    [InlineData(1f, 3f, 7f)]
    public void ALowFlameCooksSlowly(float dial, float rawAt, float doneAt)
    {
        kitchen.Find("Stove/LeftDial").Get<GrabbableHinge>().SetNormalizedAxisValue(dial);
        world.Run(3f);
        var egg = Drop("RawEgg", kitchen.Find("FryingPan").Position + new Vector3(0, .03f, 0)).Get<CookableItem>();
        world.Run(rawAt);
        Assert.False(egg.IsCooked);
        world.Run(doneAt - rawAt);
        Assert.True(egg.IsCooked);
    }

    [Theory] // thing, metres that it falls onto the deck, and what is left of it
    [InlineData("Plate", 1f, 0, 0)]
    [InlineData("Plate", 2.4f, 5, 0)]
    [InlineData("Egg", 0.15f, 2, 1)]
    public void ThingsBreakThatFallFar(string name, float height, int pieces, int eggs)
    {
        var thing = Drop(name, new Vector3(0, height, -2));
        world.Run(1.2f);
        Assert.Equal(pieces == 0, thing != null);
        Assert.Equal(pieces, World.Current.Scenes.FindAll<WorldItem>().Count(i => i.Data is { ItemName: "PlateShard" or "Eggshell" }));
        Assert.Equal(eggs, World.Current.Scenes.FindAll<WorldItem>().Count(i => i.Data is { ItemName: "FriedEgg" }));
        Assert.Equal(pieces == 0 ? [] : [$"DESTROYED:{name}"], events);
    }

    [Theory] // where the second egg is cracked, in metres from the pan's middle: the first one lies at its right
    [InlineData(0f, 0.05f)]
    [InlineData(-0.05f, 0f)]
    [InlineData(0.05f, 0f)]
    [InlineData(0f, -0.05f)]
    public void TwoEggsLieInOnePan(float aside, float ahead)
    {
        var pan = kitchen.Find("FryingPan").Position;
        Crack(new(0.05f, 0f, 0f));
        Crack(new(aside, 0f, ahead));
        var eggs = World.Current.Scenes.FindAll<WorldItem>().Where(static i => i.Data is { ItemName: "FriedEgg" }).ToArray();
        Assert.Equal(2, eggs.Length);
        Assert.All(eggs, egg => Assert.InRange(Vector3.Distance(egg.Transform.Position, pan), 0f, 0.08f));

        void Crack(Vector3 place)
        {
            SpawnUtils.SpawnFromTemplate<BreakableItem>(Assets.Load<SceneObject>("Items/Egg"), pan + place + (Vector3.Up * 0.012f)).Break();
            world.Run(1f);
        }
    }

    [Fact]
    public void AnEggInAPanIsNoPartOfThePancakesBelowThat()
    {
        var (pan, pile) = (kitchen.Find("FryingPan").Get<Body>(), kitchen.Find("PancakeTray").Position + new Vector3(0f, 0.08f, 0f));
        pan.SetPose(pile, Quaternion.Identity);
        var egg = SpawnUtils.SpawnFromTemplate<AttachItem>(Assets.Load<SceneObject>("Items/RawEgg"), pile + new Vector3(0f, 0.02f, 0f));
        world.Run(1f);
        Assert.False(egg.HasParent);

        // Only once it has slid out of there.
        pan.IsKinematic = true;
        for (float tilt = 0f; tilt < 110f; tilt += 0.7f)
        {
            var turn = Quaternion.Euler(0f, 0f, tilt);
            pan.MoveTo(pile + new Vector3(0f, MathF.Min(0.05f, tilt * 0.005f), 0f) + (turn * new Vector3(0.13f, -0.04f, 0f)), turn);
            world.Step();
        }
        world.Run(1f);
        Assert.True(egg.HasParent);
    }

    /// <summary>Made elsewhere: what appears in the heat is as hot from the start.</summary>
    private SceneObject Drop(string name, Vector3 place)
    {
        var thing = SpawnUtils.SpawnFromTemplate(Assets.Load<SceneObject>($"Items/{name}"), new Vector3(0, 5, -2));
        world.Step(30);
        thing.Get<Body>().SetPose(place, Quaternion.Identity);
        thing.Get<Body>().Velocity = Vector3.Zero;
        return thing;
    }
}

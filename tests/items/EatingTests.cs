/*
 * Puts food and drink to a player's mouth in a stepped world and checks item names, world events
 * and the avatar's face. The constructor collects each world event as a string in the events list,
 * which the tests count afterwards. Food is either held in the right hand by Take and then eaten
 * while Space is down, or bitten directly through TakeBite. Drinks skip the hand and go straight
 * into the mouth's collection zone. xUnit makes a new instance for each case, so worlds and event
 * lists are not shared.
 */
using QuillfenVR;

namespace Tidewick.Tests.Items;

/// <summary>Food in the hands of a player without a headset, who brings it to the face.</summary>
public sealed class EatingTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly List<string> events = [];

    public EatingTests()
    {
        LayerSettings.Apply(Physics.Layers);
        SpawnUtils.SpawnFromTemplate(Assets.Load<QuillfenVRStorage>("Core/Storage"));
        world.Make<TemperatureSceneArea>();
        WorldEventsManager.Instance.OnEventOccurred += events.Add;
        world.Step(10);
    }

    public void Dispose() => world.Dispose();

    [Theory] // food, bites until it is gone, what is left of it
    [InlineData("Apple", 4, "Eaten Apple")]
    [InlineData("Cheese", 4, null)]
    [InlineData("Lemon", 3, null)]
    public void FoodIsEatenBiteByBite(string name, int bites, string rest)
    {
        var food = Take(name);
        var names = new HashSet<string>();
        Play("0: { keys: { Space: down } }");
        // At most 45 rounds of 6 steps, 270 in all, are allowed. The loop ends early once the food
        // is destroyed and so compares equal to null.
        for (int i = 0; i < 45 && food != null; i++)
        {
            // The set keeps a stage seen in many samples only once, but a stage shorter than six
            // steps could slip through.
            names.Add(food.WorldItem.ItemName);
            world.Step(6);
        }
        Assert.Equal([name, $"Half Eaten {name}", .. rest == null ? (string[])[] : [rest]], names);
        Assert.Equal(bites, events.Count(e => e == $"BITE_TAKEN:{name}"));
        // However many bites it takes, the head counts as used a single time.
        Assert.Equal(1, events.Count(e => e == "USED:PlayerHead"));
        Assert.Equal(rest == null, food == null);
    }

    [Fact]
    public void WhatIsWholeAgainIsCalledSo()
    {
        var apple = SpawnUtils.SpawnFromTemplate<EdibleItem>(Assets.Load<SceneObject>("Items/Apple"), Vector3.Up);
        apple.TakeBite(null);
        // No step passes after the bite, so the name has to change within the call itself.
        Assert.Equal("Half Eaten Apple", apple.WorldItem.ItemName);
        apple.UnEat();
        Assert.Equal("Apple", apple.WorldItem.ItemName);
    }

    /// <summary>What was left was as thick as the whole, stood on a ball, and rolled off tables.</summary>
    [Fact]
    public void ABittenCupcakeComesToRest()
    {
        world.Make<BoxCollider>().Size = new(4f, 0.1f, 4f);
        var cake = SpawnUtils.SpawnFromTemplate<EdibleItem>(Assets.Load<SceneObject>("Square/Cupcake"), Vector3.Up * 0.1f);
        cake.TakeBite(null);
        var body = cake.Get<Body>();
        body.SetPose(Vector3.Up * 0.1f, Quaternion.Euler(65f, 0f, 0f));
        world.Run(0.8f);
        float fastest = 0f;
        for (int i = 0; i < 60; i++)
        {
            // The highest speed over 60 steps is kept, as a cake that still rocks has moments of
            // almost no speed at its turning points.
            fastest = MathF.Max(fastest, body.Velocity.Length);
            world.Step();
        }
        // The slab is 0.1 thick, so its top lies at 0.05 and a cake that fell off or through it
        // ends below 0.04.
        Assert.InRange(body.Position.y, 0.04f, 0.1f);
        Assert.Equal(0f, fastest, 0.01f);
    }

    [Fact]
    public void AMouthThatIsSwitchedOffStopsAtOnce()
    {
        var head = Rig.Head;
        head.Mouth.DrinkingParticleCollectionZone.ApplyParticleQuantity(Assets.Load<WorldItemData>("Items/Coffee"), Color.Black, 3f, 60f);
        world.Step();
        Assert.Equal(PlayerAvatarEmote.Drinking, head.Avatar.EmoteLens.CachedResult);
        head.Mouth.Enabled = false;
        // There is no step in between: switching off must renew the cached emote itself.
        Assert.Equal(PlayerAvatarEmote.Idle, head.Avatar.EmoteLens.CachedResult);
    }

    /// <summary>Two sips, half a second apart: each ends by itself, and a good deal of it counts as drunk.</summary>
    [Fact]
    public void ADrinkEndsAWhileAfterItIsPoured()
    {
        var throat = Rig.Head.Mouth.DrinkingParticleCollectionZone;
        var coffee = Assets.Load<WorldItemData>("Items/Coffee");
        for (int sip = 0; sip < 2; sip++)
        {
            for (int i = 0; i < 10; i++)
            {
                // Ten portions of 3 ml make 30 ml a sip and 60 ml in both, so the four ADDED_TO
                // events come from the last four portions of the second sip.
                throat.ApplyParticleQuantity(coffee, Color.Black, 3f, 60f);
                world.Step();
            }
            world.Run(0.5f);
        }
        Assert.Equal(2, events.Count(e => e == "FINISHED_DRINKING:Coffee"));
        Assert.Equal(4, events.Count(e => e == "ADDED_TO:Coffee:PlayerHead")); // at 51, 54, 57 and 60 ml
    }

    /// <summary>Puts food into the right hand, which holds on.</summary>
    private EdibleItem Take(string name)
    {
        // The button is never released, so the hand still holds on when a test presses Space in a
        // script of its own.
        Play("0: { mouse: { left: down } }");
        world.Step(10);
        var hand = Rig.Hands[1].InteractionHandController;
        var food = SpawnUtils.SpawnFromTemplate<EdibleItem>(Assets.Load<SceneObject>($"Items/{name}"), hand.GetGrabPointPos() + new Vector3(0, -.05f, 0));
        hand.GrabGrabbable(food.GrabbableItem);
        world.Step(10);
        return food;
    }
}

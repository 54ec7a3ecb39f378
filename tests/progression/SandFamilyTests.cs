using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Progression;

public class SandFamilyTests
{
    [Fact]
    public void HatsForTheParentsAreAMemory()
    {
        using var world = new TestWorld();
        Resort.Open("Beach");
        world.GoTo("Beach/InTheShade");
        world.Run(seconds: 2);
        var family = World.Current.Scenes.FindAll<CompleteSubgoalsWhenItemAttached>().Single();
        var goal = Assets.Load<GoalData>("Goals/SandFamily");
        foreach (var (hat, head) in new[] { ("MamasHat", "Papa"), ("PapasHat", "Mama") })
        {
            Assert.False(goal.IsComplete);
            world.Take(World.Current.Scenes.FindAll<AttachItem>().Single(i => i.Name == hat));
            world.PointAt(Head(head).Transform.Position, 150);
            world.HoldButton(false);
            world.Run(seconds: 1);
            Assert.Equal(hat, Head(head).FirstAttachedItem?.Name);
        }
        Assert.True(goal.IsComplete);

        // Whoever comes again finds them dressed.
        EngineObject.Destroy(Head("Mama").FirstAttachedItem.SceneObject);
        world.Run(seconds: 1);
        family.SceneObject.SetActive(false);
        family.SceneObject.SetActive(true);
        world.Run(seconds: 2);
        Assert.Equal("StrawHat", Head("Mama").FirstAttachedItem.WorldItem.Data.Name);

        AttachPoint Head(string name) => family.Transform.Find(name).Get<AttachPoint>();
    }
}

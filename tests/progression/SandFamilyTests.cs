/*
 * Works the beach family in a simulated world and checks that its hats are tied to completed
 * goals. One test hands the hats over by mouse, destroys one and looks for its replacement; the
 * other counts hats before a save and after loading it. Both switch the family's object off and
 * on, since that makes it dress its figures from the goals, and let the world run before they
 * look.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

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
        var family = Find<CompleteSubgoalsWhenItemAttached>();
        var goal = Assets.Load<GoalData>("Goals/SandFamily");
        // The hats cross over, Mama's to Papa and Papa's to Mama. The goal must still be open
        // before each hand-over, so one hat alone never completes it.
        foreach (var (hat, head) in new[] { ("MamasHat", "Papa"), ("PapasHat", "Mama") })
        {
            Assert.False(goal.IsComplete);
            world.Take(Find<AttachItem>(hat));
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

    [Fact]
    public void TheirHatsAreNotDoubledOvernight()
    {
        const int slot = 3;
        // Counts by item data wherever the hat is, worn or lying about; an item without data
        // doesn't count.
        static int CountHats() => World.Current.Scenes.FindAll<WorldItem>().Count(static i => i.Data?.Name is "PaperHat" or "StrawHat");
        int hats;
        using (var world = new TestWorld())
        {
            Resort.Open("Beach");
            foreach (string member in new[] { "Papa", "Mama", "Kid" }) GoalManager.Instance.CompleteGoal(Assets.Load<GoalData>($"Goals/Sand{member}"));
            var family = Find<CompleteSubgoalsWhenItemAttached>().SceneObject;
            // The goals were completed by code, so the family has to come on anew to put its hats
            // on before they are counted and saved.
            family.SetActive(false);
            family.SetActive(true);
            world.Run(seconds: 2);
            hats = CountHats();
            SavedGame.Save(slot);
        }
        using (var world = SavedGame.Open("Beach", slot, day: 1, seconds: 2f))
        {
            Assert.Equal(hats, CountHats());
        }
        SaveLoadHelper.DeleteSaveState(slot);
    }
}

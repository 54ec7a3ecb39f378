/*
 * Checks that the encyclopedia's entries match the game's templates, and that entries open by
 * meeting things and survive saving. The first test compares both ways, templates against entries
 * and entries against templates, and gathers its complaints in one list. The others unlock entries
 * through Meet, a grabbing hand or SetEntryUnlocked, and read the result from the names of the
 * unlocked kinds.
 */
using QuillfenVR;

namespace Tidewick.Tests.Computer;

/// <summary>Whatever the player meets can be read about.</summary>
public sealed class EncyclopediaTests : IDisposable
{
    private readonly TestWorld world = new();

    public EncyclopediaTests() => Resort.Open("Resort");

    public void Dispose() => world.Dispose();

    private static EncyclopediaManager Encyclopedia => EncyclopediaManager.Instance;
    private static WorldItemData Kind(string path) => Assets.Load<WorldItemData>(path);

    /// <summary>Met by taking something off them, or put together by the player. All others are met by touching them, or by taking their photo.</summary>
    private static readonly string[] Holders = ["Sandwich", "HatStand", "HatTree", "MugTree", "PlateTray", "TapePlayer", "DandelionJar", "RingTower", "IslandMap", "CookieTower"];

    [Fact]
    public void EveryKindThatCanBeCarriedHasAnEntry()
    {
        var missing = new List<string>();
        foreach (string path in Assets.PathsOf("template"))
        {
            // Passes over templates without kind data and those that can't be picked up; the
            // pattern also gives kind and item their values for the rest of the loop.
            if (Assets.Load<WorldItem>(path) is not { Data: { } kind } item || !item.TryGet(out PickupableItem _)) continue;

            if (item.TryGet(out EncyclopediaItemSweepHandler handler))
            {
                // A handler that redirects names the prefab whose entry must be shown instead;
                // with other behaviours wanted stays null, which the comparison below matches when
                // the kind has no entry.
                string wanted = handler.Behaviour == EncyclopediaItemSweepHandler.SweepBehaviour.Redirect ? handler.RedirectedPrefab.Name : null;
                if (Encyclopedia.GetEntry(kind)?.prefabName != wanted)
                    missing.Add($"{kind.AssetPath} is to be shown by {wanted ?? "nothing"} (Computer/services.templates)");
                continue;
            }

            if (kind.ItemDescription.Length == 0) missing.Add($"{kind.AssetPath} has no description");
            else if (!Encyclopedia.ContainsEntry(kind)) missing.Add($"{kind.AssetPath} needs its template {path} (Computer/services.templates)");
        }
        foreach (var entry in Encyclopedia.GetAllEntries())
        {
            // The directory is divided by the letters A to Z, so a name that starts otherwise
            // would belong to no section.
            if (entry.worldItemData.ItemFullName[0] is < 'A' or > 'Z') missing.Add($"{entry.worldItemData.AssetPath} begins with no letter");
            if (entry.entryType == EncyclopediaEntryType.Bot) continue;

            if (entry.LoadPrefab() is not { } template || template.GetBelow<Renderer>(includeInactive: true) is null)
                missing.Add($"{entry.worldItemData.AssetPath} has nothing to show");
            else if (SpawnUtils.GetBaseTemplate(template).GetBelow<PhysicsItem>(includeInactive: true) is null && !Holders.Contains(entry.worldItemData.Name))
                missing.Add($"{entry.worldItemData.AssetPath} can't be met: ignore it there");
        }
        // Reports the complaints together, one per line, so a single run shows what has to be
        // mended.
        Assert.True(missing.Count == 0, string.Join("\n", missing));
    }

    [Theory]
    [InlineData("SmugglersRock/RightGlove", "BoxingGlove")] // only differs from the left one
    [InlineData("Playground/CastleWindow", "WindowBrick")] // not any brick
    public void AVarietyWithoutAnEntryOpensThatOfWhatItVaries(string template, string kind)
    {
        EncyclopediaManager.Meet(SpawnUtils.SpawnFromTemplate<WorldItem>(Assets.Load<SceneObject>(template), Vector3.Up, Quaternion.Identity, null));
        // The whole list is compared, so the variety's own name must not turn up beside that of
        // the kind it varies.
        Assert.Equal([kind], Encyclopedia._UnlockedWorldItemDataNames);
    }

    [Fact]
    public void WhoTakesAPancakeOffItsGriddleCanReadAboutIt()
    {
        var pancake = Assets.Load<AttachItem>("Items/Pancake").Copy();
        pancake.ForceAttachTo(Assets.Load<PancakeMaker>("Galley/Griddle").Copy().GetBelow<AttachPoint>(), playEffects: false, mute: true);
        world.Step(3);
        Rig.Hands[1].InteractionHandController.GrabGrabbable(pancake.GrabbableItem);
        Assert.Contains("Pancake", Encyclopedia._UnlockedWorldItemDataNames);
    }

    [Fact]
    public void AnEntryOpensOnceAndIsKept()
    {
        var opened = new List<string>();
        Encyclopedia.OnEntryUnlocked += e => opened.Add(e.worldItemData.Name);
        Encyclopedia.SetEntryUnlocked(Kind("Items/Mug"), true);
        Encyclopedia.SetEntryUnlocked(Kind("Items/Mug"), true);
        Encyclopedia.SetEntryUnlocked(Kind("Theater/Moon"), true); // out of reach
        Assert.Equal(["Mug"], opened);

        var saved = Encyclopedia.WorldItem.BuildWorldItemState(representsInstance: false);
        Encyclopedia.SetEntryUnlocked(Kind("Items/Plate"), true);
        // Loading replaces the unlocked names and doesn't add to them: Plate was opened after the
        // save and is gone again, while opened still has just two names, as loading raises no
        // event for Mug.
        saved.ApplyStateToExistingWorldItem(Encyclopedia.WorldItem);
        Assert.Equal(["Mug"], Encyclopedia._UnlockedWorldItemDataNames);
        Assert.Equal(["Mug", "Plate"], opened);
    }
}

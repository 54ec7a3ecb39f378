/*
 * Runs SaveStateManager through saving and loading: which events it raises, what items, brains and
 * the play time clock get back, and what happens when a file can't be written. The constructor and
 * Dispose delete the saves around each test, and the manager starts in slot 2, so no test reads
 * what another has saved. Counter, Ribbon and Curse are the behaviours whose members go through
 * the save. The longer tests make things from templates, change them, save, spoil or destroy them,
 * load, and compare.
 */
using QuillfenVR;
using QuillfenVR.Brain;
using QuillfenVR.Saving;
using Tidewick.Tests.Brain;

namespace Tidewick.Tests.Saving;

/// <summary>Counts something, and remembers under a name that it once had.</summary>
public class Counter : PropertyItem
{
    /// <summary>
    /// The save uses the key "total" instead of the field's name; the tests ask for that key and
    /// expect it in the error text.
    /// </summary>
    [SaveAndLoad("total")] public int Count;
    [SaveAndLoad] private string Label { get; set; } = "";
    /// <summary>
    /// Without the attribute it isn't saved. Each completed load appends to it, so "0 12a " tells
    /// of two: one that found nothing, and one that brought 12 and "a".
    /// </summary>
    public string Told = "";

    /// <summary>
    /// The answer is stored with the state, so it can be had when the item itself is gone. For the
    /// lamp 12 &gt; 9 gives true.
    /// </summary>
    [SaveResultWhenSerialized] public static bool HasMany(WorldItem item) => item.GetPropertyItem<Counter>().Count > 9;

    public void Set(int count, string label)
    {
        (Count, Label) = (count, label);
        // Marks the saved state as out of date. Whoever sets Count without this call is reported
        // by ValidateDirtyState, as a test below shows.
        StateChanged();
    }

    public override void DeserializationCompleted() => Told += $"{Count}{Label} ";
}

/// <summary>A behaviour that comes back with a save.</summary>
public class Ribbon : PropertyItem
{
    [SaveAndLoad] public Color Color;
}

/// <summary>
/// Loading doesn't put such a behaviour back on a thing that has lost it, while Ribbon, which lacks
/// the attribute, is added anew.
/// </summary>
[DontAddIfMissing]
public class Curse : PropertyItem;

public sealed class SaveStateManagerTests : IDisposable
{
    private readonly BrainWorld brains = new();
    private readonly SaveStateManager manager;

    public SaveStateManagerTests()
    {
        SaveLoadHelper.Delete();
        // The templates that Make writes refer to these by name: the UniqueObject is called as its
        // first argument says, and the WorldItem is Thing.
        brains.World.WriteContent("kept.assets", """
            Lamp: { UniqueObjectData: {} } Quorral_GoalManager: { UniqueObjectData: {} } Back-Door: { UniqueObjectData: {} }
            Thing: { WorldItemData: {} } Errand: { SubtaskGoalData: {} }
            """);
        manager = brains.World.Make<SaveStateManager>();
        manager.SetSaveStateIndex(2);
    }

    public void Dispose()
    {
        brains.Dispose();
        SaveLoadHelper.Delete();
    }

    [Fact]
    public void ASaveCanBeForbidden()
    {
        var heard = new List<string>();
        bool isAllowed = false;
        // The handler reads isAllowed when it is called, so the change further down counts for the
        // second save. A forbidden save leaves the request for the next teleport standing.
        manager.OnPreprocessSave += save =>
        {
            heard.Add("asks");
            save.SetShouldSave(isAllowed);
        };
        manager.OnGameSaved += () => heard.Add("saved");
        manager.OnWillLoadSaveState += _ => heard.Add("loads");
        manager.OnGameLoaded += () => heard.Add("loaded");
        manager.RequestSaveNextTeleport();

        manager.SaveFullSaveState();
        Assert.True(manager.SaveNextTeleport);
        isAllowed = true;
        manager.SaveFullSaveState();
        Assert.False(manager.SaveNextTeleport);
        manager.LoadSaveState();
        // With index -1 there is no slot, and the save ends before anybody is asked. So "asks" is
        // expected twice, though SaveFullSaveState is called three times.
        manager.SetSaveStateIndex(-1);
        manager.SaveFullSaveState();

        Assert.Equal("asks asks saved loads loaded", string.Join(' ', heard));
        Assert.True(File.Exists(Path.Combine(Folders.Persistent, "User", "Save2", "TidewickSave.dat")));
    }

    /// <summary>As when the disk is full, or another program reads the old file just then.</summary>
    [Theory]
    [InlineData("TidewickSave.tmp", "Save write failed", true)]
    [InlineData("TidewickSave.tmp", "Save write failed", false)]
    [InlineData("TidewickSave.dat", "into place", true)]
    [InlineData("TidewickSave.dat", "into place", false)]
    public void AFailedSaveIsTriedAgainOnTheNextWay(string file, string error, bool allowAsync)
    {
        string taken = Path.Combine(Folders.Persistent, "User", "Save2", file);
        // A directory that isn't empty stands where the writer wants its file: as .tmp it stops
        // the writing, as .dat the move into place.
        Directory.CreateDirectory(Path.Combine(taken, "Full"));
        manager.SaveFullSaveState(allowAsync);
        // An asynchronous save may still be under way here. Finish sees it to its end, so that the
        // error and the renewed request can be checked.
        SaveStateWriter.Finish();
        brains.World.ExpectError(error);
        Assert.True(manager.SaveNextTeleport);

        Directory.Delete(taken, recursive: true);
        manager.SaveFullSaveState(allowAsync);
        SaveStateWriter.Finish();
        Assert.False(manager.SaveNextTeleport);
    }

    /// <summary>
    /// Errand is a SubtaskGoalData but is asked for as GoalData, so the search by name must not
    /// insist on exactly the type asked for.
    /// </summary>
    [Fact]
    public void AnErrandIsFoundWhereAGoalIsAskedFor() => Assert.Equal("Errand", SerializationHelper.GetResourcesPathOfAssetFromName<GoalData>("Errand"));

    [Fact]
    public void ItemsGetBackWhatWasSavedOfThem()
    {
        Counter lamp = Make("Lamp", PersistentItem.PersistentItemTypes.GlobalItem), goals = Make("Quorral_GoalManager", PersistentItem.PersistentItemTypes.GlobalItem);
        var door = Make("Back-Door", PersistentItem.PersistentItemTypes.SceneItem);
        Assert.Equal("0 ", lamp.Told); // nothing saved: told so
        Assert.Equal("", door.Told);

        lamp.Set(12, "a");
        goals.Set(1, "b");
        door.Set(3, "c");
        lamp.SceneObject.Add<Ribbon>().Color = new Color(1, 0, 0);
        lamp.SceneObject.Add<Curse>();
        manager.SaveFullSaveState();
        // The values are spoilt after the save, so that what is found later can't simply have been
        // left over.
        lamp.Set(0, "");
        door.Set(0, "");
        EngineObject.DestroyNow(lamp.Get<Ribbon>());
        EngineObject.DestroyNow(lamp.Get<Curse>());

        manager.LoadSaveState();

        Assert.Equal("0 12a ", lamp.Told);
        Assert.Equal("3c ", door.Told);
        Assert.Equal(new Color(1, 0, 0), lamp.Get<Ribbon>().Color);
        Assert.Null(lamp.Get<Curse>());

        // One that isn't there now can still be asked, and gets its own when it comes.
        EngineObject.DestroyNow(door.SceneObject);
        EngineObject.DestroyNow(lamp.SceneObject);
        // Neither thing is in the world now, so their states must be carried over from the save
        // before; otherwise the questions below would find nothing.
        manager.SaveFullSaveState();
        var saved = manager.SaveState.GetStateOfGlobalPersistentItem("Lamp");
        // The state is asked here by the type's full name with its assembly and below by the name
        // without it; both must lead to Counter.
        Assert.True(saved.GetPropertyStateByKey(typeof(Counter).AssemblyQualifiedName, "HasMany"));
        Assert.Equal(12, saved.GetPropertyStateValueByKey(typeof(Counter).FullName, "total"));
        Assert.Equal("12a ", Make("Lamp", PersistentItem.PersistentItemTypes.GlobalItem).Told);
        Assert.Equal("3c ", Make("Back-Door", PersistentItem.PersistentItemTypes.SceneItem).Told);
    }

    [Fact]
    public void WhoeverChangesWithoutSayingSoIsFoundOut()
    {
        var lamp = Make("Lamp", PersistentItem.PersistentItemTypes.GlobalItem);
        var saved = lamp.WorldItem.BuildWorldItemState(representsInstance: false);
        lamp.WorldItem.ValidateDirtyState(representsInstance: false); // all is well

        lamp.Count = 4;
        lamp.WorldItem.ValidateDirtyState(representsInstance: false);
        brains.World.ExpectError("'total' on this is '4' but other is '0'");
        // After the report the next build takes in the 4, and puts it into the very object that
        // the first build returned.
        lamp.WorldItem.BuildWorldItemState(representsInstance: false);
        Assert.Equal(4, saved.GetPropertyStateValueByKey(typeof(Counter).FullName, "total"));
    }

    [Fact]
    public void BrainsRememberWhatTheyShallRemember()
    {
        var brain = brains.Write("saved: { visits: int } variables: { mood: int } Start: {}");
        var instance = brains.Make(brain);
        Variables(instance).SetVariable("visits", 3);
        Variables(instance).SetVariable("mood", 5);
        manager.SaveFullSaveState();
        EngineObject.DestroyNow(instance.SceneObject);
        // Saved once more without the brain's instance: its visits must survive that too. Mood
        // stands under "variables" and not under "saved", so it begins again at 0.
        manager.SaveFullSaveState();

        manager.LoadSaveState();
        instance = brains.Make(brain);

        Assert.Equal((3, 0), (Variables(instance).GetIntVariable("visits"), Variables(instance).GetIntVariable("mood")));
    }

    [Theory]
    [InlineData("Hill", "Test")] // in two scenes
    [InlineData("Bay", "Hill/Test")] // in two places of one scene, each with its own brain
    public void NamesakesDontShareTheirMemory(string secondScene, string secondBrain)
    {
        foreach (string name in (string[])["Test", secondBrain]) brains.Write("saved: { visits: int } Start: {}", name);
        Scene[] scenes = [World.Current.Scenes.Create("Bay", 0), World.Current.Scenes.Create("Hill", 1)];
        (string Scene, string Brain)[] namesakes = [("Bay", "Test"), (secondScene, secondBrain)];
        for (int i = 0; i < 2; i++)
        {
            Variables(Make(namesakes[i])).SetVariable("visits", i + 1);
            manager.SaveFullSaveState();
        }
        // ToArray lists the roots before the first is destroyed, as destroying them changes what
        // is being walked through.
        foreach (var thing in scenes.SelectMany(static s => s.Roots).ToArray()) EngineObject.DestroyNow(thing);
        // The first namesake has saved 1 and the second 2. If they shared one memory, both would
        // show the same number.
        foreach (var (namesake, visits) in namesakes.Zip([1, 2])) Assert.Equal(visits, Variables(Make(namesake)).GetIntVariable("visits"));

        BrainControlledObjectInstance Make((string Scene, string Brain) namesake)
        {
            World.Current.Scenes.Active = scenes.First(s => s.Name == namesake.Scene);
            return brains.Make(Assets.Load<BrainData>(namesake.Brain));
        }
    }

    [Fact]
    public void ANewGameBeginsWithNoBrainsMemoryOfTheLast()
    {
        var variables = BrainManager.Instance.GlobalVariableListStatus;
        variables.SetVariable("visitors", 3);
        // Loading a slot without a save must clear the global variables as well; otherwise the 3
        // visitors would turn up in the new game.
        manager.SetSaveStateIndex(7); // nobody has played it yet
        manager.LoadSaveState();
        Assert.Equal(0, variables.GetIntVariable("visitors"));
    }

    [Fact]
    public void PlayTimeGoesOnFromDayToDay()
    {
        var clock = brains.World.Make<WorldItem>().SceneObject.Add<PlayTimeTrackingManager>();
        brains.Run(5f);
        manager.SaveFullSaveState();
        // Time is expected to count from the load on: the five seconds before it leave 0, the two
        // after it give 2, rounded to one decimal.
        Assert.Equal(0f, clock.TotalTimePlayed);

        manager.LoadSaveState();
        brains.Run(2f);
        manager.SaveFullSaveState();
        Assert.Equal(2f, clock.TotalTimePlayed, 1);
    }

    private static BrainVariableListStatusController Variables(BrainControlledObjectInstance instance) =>
        instance.CurrentRuntimeStatusController.MainBrainStatus.LocalVariableListStatus;

    private Counter Make(string name, PersistentItem.PersistentItemTypes type)
    {
        brains.World.WriteContent($"{name}{type}.template", $"WorldItem: Thing Counter: {{}} UniqueObject: {name} PersistentItem: {type}");
        var thing = SpawnUtils.SpawnFromTemplate(Assets.Load<SceneObject>($"{name}{type}"));
        // Gives the new thing a frame to start up before the caller reads what it was told.
        brains.World.Step();
        return thing.Get<Counter>();
    }
}

/*
 * Checks the things on the file desk: the log board, sliders and dials, questions, and the file
 * browser. The constructor opens "DevTools" and lets it settle, so the tests find the objects in
 * place. Handles are moved by setting their axis between 0 and 1, and what they stand for is then
 * read from the owner. The last test builds a folder of its own and needs only the browser's item
 * class.
 */
using Experimental;
using QuillfenVR;

namespace Tidewick.Tests.DevTools;

public sealed class FileDeskTests : IDisposable
{
    private readonly TestWorld world = new();

    public FileDeskTests()
    {
        Resort.Open("DevTools");
        world.Step(5);
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void TheLogKeepsTheLatestMessagesWhole()
    {
        for (int i = 0; i < 40; i++) Log.Info($"first {i}\nsecond {i}");
        world.Step();
        var console = Find<DebugConsole>();
        string words = console.GetBelow<Engine.Text>().Value;
        // Sixteen of the 40 messages stay, 24 to 39. Splitting gives one piece more than there are
        // matches, hence the 1 taken off. The oldest message must still have its first line.
        Assert.Equal((16, true, true), (words.Split("second").Length - 1, words.Contains("first 24\n"), words.EndsWith("second 39</color>", StringComparison.Ordinal)));
        // The back grows with the text: 16 messages of two lines are 32 lines, at 2 to 3 cm each.
        Assert.InRange(console.Transform.Find("Back").LocalScale.y, 32 * 0.02f, 32 * 0.03f);
    }

    [Fact]
    public void HandlesMakeValues()
    {
        var range = Find<RangeSlider>();
        var (lower, upper) = (Slider(range, "From"), Slider(range, "To"));
        upper.SetNormalizedAxisValue(0.4f);
        // The lower handle can't pass the upper one, so 0.7 ends at 0.4.
        lower.SetNormalizedAxisValue(0.7f);
        Assert.Equal((0.4f, 0.4f), (MathF.Round(range.LowerAmount, 3), MathF.Round(range.UpperAmount, 3)));
        lower.SetNormalizedAxisValue(0.1f);
        // The handles are 0.3 of the way apart, and a full way of 0.4 makes that 0.12.
        Assert.Equal(0.12f, range.Transform.Find("Between").LocalScale.z, 0.01f);

        var dial = Find<NumberDial>(); // from 5 to 35
        // The value is 5 + 30 * turned. A quarter gives 12.5, shown as 12, and 0.35 gives 15.5,
        // shown as 16: halves go to the even number.
        foreach (var (turned, shown) in ((float, string)[])[(0f, "5"), (0.25f, "12"), (0.35f, "16"), (1f, "35")])
        {
            dial.SetValue(turned);
            Assert.Equal($"Lines: {shown}", dial.GetBelow<Engine.Text>().Value);
        }

        var yesOrNo = Find<BoolSlider>();
        // The middle already counts as yes, and anything just below it as no.
        foreach (var (slid, shown) in ((float, bool)[])[(0.5f, true), (0.45f, false), (1f, true)])
        {
            Slider(yesOrNo, "Knob").SetNormalizedAxisValue(slid);
            Assert.Equal(shown, yesOrNo.Value);
        }
    }

    [Fact]
    public void AQuestionWaitsForItsAnswer()
    {
        string answers = "";
        var alerts = AlertManager.Instance;
        // The second call with the same name must not ask again, or its answer would be heard
        // twice or a popup would be left over.
        for (int i = 0; i < 2; i++) alerts.DoAlert("a", Vector3.Up, Quaternion.Identity, "Really?", "Yes", "No", () => answers += "y", () => answers += "n");
        var answer = Slider(Find<AlertPopup>(), "Answer");
        world.Run(0.5f);
        // The low end is the refusal, the high end the consent.
        answer.SetNormalizedAxisValue(0f);
        world.Run(0.5f);
        Assert.Equal(("n", false, 0), (answers, alerts.AlertExists("a"), world.Scenes.FindAll<AlertPopup>().Length));

        // A message can't be refused.
        alerts.DoAlert("a", Vector3.Up, Quaternion.Identity, "Done.", "Fine", () => answers += "f");
        answer = Slider(Find<AlertPopup>(), "Answer");
        world.Run(1f);
        // With one answer only, resting at the low end for a second gives none and leaves the
        // alert open.
        Assert.Equal((0f, "n"), (answer.NormalizedAxisValue, answers));
        answer.SetNormalizedAxisValue(1f);
        world.Run(0.5f);
        Assert.Equal(("nf", false), (answers, alerts.PingAlert("a")));

        // One that went with its scene can be asked again.
        alerts.DoAlert("a", Vector3.Up, Quaternion.Identity, "Done.", "Fine", null);
        // Destroyed without an answer. If the manager still took the name as in use, the next call
        // would show nothing.
        EngineObject.DestroyNow(Find<AlertPopup>().SceneObject);
        alerts.DoAlert("a", Vector3.Up, Quaternion.Identity, "Done.", "Fine", null);
        Assert.True(alerts.AlertExists("a"));
        alerts.ForceClearAlert("a");
        world.Run(0.5f);
        Assert.False(alerts.AlertExists("a"));
    }

    [Fact]
    public void FoldersOpenAndTheListMoves()
    {
        var browser = Find<PhysicalFileBrowser>();
        // A path that climbs out of the browser's root is refused.
        Assert.Throws<ArgumentException>(() => browser.Populate("/../tests"));
        browser.Populate("/DevTools");
        Assert.Equal("bench.brains", First());
        Slider(browser, "Bar").SetNormalizedAxisValue(0.8f);
        Assert.NotEqual("bench.brains", First());

        string First() => browser.GetBelow<PhysicalFileBrowserSlot>().CurrentItem.Title;
    }

    [Fact]
    public void LinksLeadNowhere()
    {
        string folder = Path.Combine(Folders.Temporary, Path.GetRandomFileName());
        Directory.CreateDirectory(Path.Combine(folder, "inner"));
        // A link back to its own parent would make a search that follows links go round without
        // end.
        Directory.CreateSymbolicLink(Path.Combine(folder, "inner", "again"), folder);
        foreach (string name in (string[])["b.png", "a.png", "a.png.meta"]) File.WriteAllText(Path.Combine(folder, name), "");
        var root = new PhysicalFileBrowserItem("", folder, isFolder: true);
        root.LoadDirectory();
        // The folder goes before the assertions, so the items must have been read by LoadDirectory
        // and not on demand.
        Directory.Delete(folder, recursive: true);
        // Folders come before files, files go by name, and the .meta file is left out.
        Assert.Equal(["inner", "a.png", "b.png"], root.ContainedItems.Select(static i => i.Title));
        Assert.Empty(root.ContainedItems[0].ContainedItems);
    }

    private static GrabbableSlider Slider(Component of, string name) => of.Transform.Find(name).Get<GrabbableSlider>();
}
